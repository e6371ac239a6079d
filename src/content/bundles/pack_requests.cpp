/*
 * Fetches several bundles one after the other and shows them as one request with one progress,
 * size and result. BundlePackRequest walks its queue in a coroutine, asks the BundleSource for
 * each bundle and collects what arrives; the two asset requests wrap such a pack and pass on its
 * outcome. Packs of one source share packUnderWay, which lives as long as the routine whose turn
 * it is. The others wait for it to expire, unless all their bundles are here.
 */
#include "content/bundles/pack_requests.h"

#include "engine/core/enum_names.h"

void BundlePriorityQueue::Add(const std::string& bundleName, int priority)
{
    if (std::ranges::count(names, bundleName)) return;
    // Finds the place behind equal priorities: adding 2 to 1, 2, 2, 3 gives index 3. Both lists
    // get their entry at that index, since they belong together by position, and priorities must
    // stay sorted for this search.
    const auto place = std::ranges::upper_bound(priorities, priority) - priorities.begin();
    names.insert(names.begin() + place, bundleName);
    priorities.insert(priorities.begin() + place, priority);
}

// ---- A pack

BundlePackRequest::BundlePackRequest(BundleSource& source, std::optional<BundlePriorityQueue> bundlesWithPriority)
    : source(source), bundlePriorityQueue(std::move(bundlesWithPriority))
{
}

float BundlePackRequest::Progress() const
{
    if (IsCompleted()) return 1;
    const size_t total = bundlePriorityQueue ? bundlePriorityQueue->Names().size() : 0;
    // The bundle on its way counts by its own progress: two loaded and one half done, of five,
    // make 2.5 / 5 = 0.5.
    const float done = static_cast<float>(loadedBundles.size()) + (current ? current->Progress() : 0);
    return total ? done / static_cast<float>(total) : 0;
}

std::string BundlePackRequest::PackDownloadStatus() const
{
    // Without a queue this reads "0/1".
    return fmt::format("{}/{}", loadedBundles.size(), bundlePriorityQueue ? bundlePriorityQueue->Names().size() : 1);
}

int64_t BundlePackRequest::DownloadedBundleSize() const
{
    // A bundle of 1000 bytes at 0.25 adds 250. An unknown size may be negative, so the sum below
    // takes nothing less than 0.
    const double coming = current ? current->Progress() * static_cast<double>(current->BundleSize()) : 0;
    return downloadedBundleSize + static_cast<int64_t>(std::max(coming, 0.0));
}

void BundlePackRequest::Begin()
{
    if (!bundlePriorityQueue) return Fail("Error");
    Detach(DownloadBundlePack(Self()));
}

void BundlePackRequest::Stop()
{
    // Set before the bundle is stopped, because DownloadBundlePack reads it once that one has
    // ended. With no bundle on its way there is nothing to wait for, and the pack fails at once.
    isStopped = true;
    current ? current->Stop() : Fail("Aborted", ABORTED);
}

// What is here already can be loaded while others are on their way.
bool BundlePackRequest::MayBegin() const
{
    const auto isHere = [&](const std::string& name) { return source.isBundleDownloaded(name); };
    // The queue is there for sure: Begin fails without one.
    return source.packUnderWay.expired() || std::ranges::all_of(bundlePriorityQueue->Names(), isHere);
}

Routine BundlePackRequest::DownloadBundlePack(std::shared_ptr<IRequest>)
{
    // Also wakes when the request has ended, so a pack that is stopped in the queue doesn't wait
    // for its turn.
    co_await Until([this] { return HasEnded() || MayBegin(); });
    const auto turn = std::make_shared<bool>(); // until this routine ends
    // A pack that may begin only because its bundles are here leaves the other's turn untouched.
    if (source.packUnderWay.expired()) source.packUnderWay = turn;

    for (const std::string& name : bundlePriorityQueue->Names())
    {
        if (HasEnded()) co_return;
        current = source.LoadBundleRequest(name);
        SendPart(*current, [this](const BundlePointer& bundle) { loadedBundles.push_back(bundle); });
        co_await Until([this] { return current->IsCompleted() || current->IsFailed(); });
        // The size moves into the sum and current is cleared with no wait in between, so
        // DownloadedBundleSize never counts the bundle twice.
        downloadedBundleSize += std::max<int64_t>(current->BundleSize(), 0);
        current = nullptr;
        if (isStopped) Fail("Aborted", ABORTED); // too late for the bundle, but not for those after it
    }
    Complete(loadedBundles);
    Log(fmt::format("Download Finished Status:  {}", EnumName(Status)));
}

void BundlePackRequest::GetSize(std::function<void(float)> progress, std::function<void(int64_t)> contentLengthReceived)
{
    if (!bundlePriorityQueue) return contentLengthReceived(-1);
    Detach(AddUpSizes(Self(), std::move(progress), std::move(contentLengthReceived)));
}

Routine BundlePackRequest::AddUpSizes(std::shared_ptr<IRequest>, std::function<void(float)> progress,
                                      std::function<void(int64_t)> done)
{
    const std::vector<std::string>& names = bundlePriorityQueue->Names();
    int64_t sum = 0;
    for (size_t known = 0; known < names.size(); ++known)
    {
        // Shared with the callback, which may come after this routine has ended.
        const auto size = std::make_shared<std::optional<int64_t>>();
        source.GetSize(names[known], [size](int64_t bytes) { *size = bytes; });
        co_await Until([&] { return HasEnded() || size->has_value(); });
        if (HasEnded()) co_return; // stopped: the caller has heard of it
        // One unknown size makes the whole answer -1, as a sum without it would be too low.
        if (**size <= 0)
        {
            done(-1);
            co_return;
        }
        sum += **size;
        // After the second of five sizes this reports 2 / 5 = 0.4.
        progress(static_cast<float>(known + 1) / static_cast<float>(names.size()));
    }
    done(sum);
}

// ---- All that some assets need

void AssetPackRequest::GetSize(std::function<void(float)> progress, std::function<void(int64_t)> contentLengthReceived)
{
    bundlePackRequest->GetSize(std::move(progress), std::move(contentLengthReceived));
}

void AssetPackRequest::Begin()
{
    // An empty queue would let the pack complete with no bundles, which would pass for success.
    if (bundlePackRequest->IsEmpty()) return Fail("Manifest Not Loaded");
    SendPart(*bundlePackRequest, [this](const Bundles& bundles) { Complete(bundles); });
}

AssetRequest::AssetRequest(BundleSource& source, std::string assetName, std::string bundleName,
                           std::shared_ptr<BundlePackRequest> all)
    : source(source),
      assetName(std::move(assetName)),
      bundleName(std::move(bundleName)),
      bundlePackRequest(std::move(all))
{
}

void AssetRequest::Begin()
{
    if (bundlePackRequest->IsEmpty()) return Fail("Manifest Not Loaded");
    // With the bundle loaded already, the pack is never sent.
    if (const BundlePointer loaded = source.LoadedBundleOf(assetName)) return Complete(loaded);
    Log(fmt::format("Loading {} from {}", assetName, bundleName));
    SendPart(*bundlePackRequest, [this](const Bundles& bundles) {
        // The pack also brings what the bundle needs, in order of urgency, so the asset's own one
        // is found by name and not by position.
        const auto own =
            std::ranges::find(bundles, bundleName, [](const BundlePointer& bundle) { return bundle->name; });
        own == bundles.end() ? Fail("Error") : Complete(*own);
    });
}
