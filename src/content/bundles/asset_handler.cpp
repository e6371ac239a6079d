#include "content/bundles/asset_handler.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "platform/later.h"

using enum BundlePackageConfig::Locations;

ENGINE_SYSTEM(AssetHandler, 0)

namespace
{
constexpr std::string_view HandlerTag = "ASSET_HANDLER:- ";

std::string PlatformResource(std::string_view path) { return fmt::format("{}/{}", PlatformName, path); }
}

AssetHandler& AssetHandler::Instance() { return Runtime::Get().GetSystem<AssetHandler>(); }

AssetHandler::~AssetHandler()
{
    for (const auto& [name, loaded] : cachedAssetBundles) loaded.assetBundle->Close();
}

// ---- Start

void AssetHandler::Initialize(const std::string& url)
{
    if (std::exchange(isInitialising, true)) return;
    bundlePackages.clear();
    for (const auto& path : resources::List<BundlePackageConfig>(PlatformResource(BundlePackageConfig::ResourcePath)))
        if (auto* package = resources::Load<BundlePackageConfig>(path)) bundlePackages.push_back(package);
    config = resources::Load<AssetHandlerConfig>(PlatformResource(AssetHandlerConfig::ResourcePath));
    deliveryAgent = config ? MakeAgent(url) : nullptr;
    if (deliveryAgent && deliveryAgent->Initialise()) return LoadManifest();
    platform::Later([this] { EndStart(); });
}

std::unique_ptr<IAssetDeliveryAgent> AssetHandler::MakeAgent(const std::string& url) const
{
    const auto packaged = resources::AssetFolder() / config->clientFolderName;
    if (config->assetDeliveryAgentType == AssetDeliveryAgentTypes::CONTENT_DELIVERY)
        return std::make_unique<ContentDeliveryAgent>(url, PlatformName, packaged.string());
    std::vector<std::string> onDemand;
    for (const auto& package : bundlePackages)
        if (package->downloadLocation == REMOTE)
            onDemand.insert(onDemand.end(), package->bundleNames.begin(), package->bundleNames.end());
    return std::make_unique<PlayAssetDeliveryAgent>(std::move(onDemand));
}

void AssetHandler::LoadManifest()
{
    LocalDeliveryAgent packaged(resources::AssetFolder() / config->clientFolderName / PlatformName);
    IAssetDeliveryAgent& agent = config->ManifestLocation() == CLIENT ? packaged : *deliveryAgent;
    const auto request = agent.GetBundleRequest(PlatformName, false, true);
    request->OnCompleted.Add(nullptr, [this](const BundlePointer& bundle) {
        if (auto manifest = ReadManifest(*bundle)) assetBundleManifest = std::move(manifest);
        bundle->Close();
        EndStart();
    });
    request->OnFailed.Add(nullptr, [this](const std::string&) { EndStart(); });
    request->Send();
}

void AssetHandler::EndStart()
{
    isInitialising = false;
    isInitialised = assetBundleManifest.has_value();
    log::Info("{}Initialization {}", HandlerTag, isInitialised ? "done" : "error");
    isInitialised ? OnInitialized() : OnInitializationFailed();
}

void AssetHandler::ClearCache()
{
    if (deliveryAgent) deliveryAgent->ClearCache();
}

// ---- Which bundle holds what, and where it is

std::vector<std::string> AssetHandler::AssetNames(const std::string& packageName) const
{
    const auto* package = Package(packageName);
    return package ? package->AssetNames() : std::vector<std::string>();
}

std::string AssetHandler::GetBundleName(const std::string& assetName) const
{
    std::string bundle; // the last package that lists the asset wins
    for (const auto& package : bundlePackages)
    {
        const auto& pairs = package->assetNameBundleNamePair;
        const auto found = std::ranges::find(pairs, text::ToLower(assetName),
                                             [](const auto& pair) { return text::ToLower(pair.assetName); });
        if (found != pairs.end()) bundle = found->bundleName;
    }
    return bundle;
}

const std::vector<std::string>& AssetHandler::Dependencies(const std::string& bundleName) const
{
    static const std::vector<std::string> none;
    if (!assetBundleManifest) return none;
    const auto found = assetBundleManifest->find(bundleName);
    return found == assetBundleManifest->end() ? none : found->second.needs;
}

ExpectedFile AssetHandler::Expected(const std::string& bundleName) const
{
    if (!assetBundleManifest || !assetBundleManifest->contains(bundleName)) return {};
    return assetBundleManifest->at(bundleName).file;
}

// What several bundles need and no package lists lies where the manifest does.
BundlePackageConfig::Locations AssetHandler::GetBundleLocation(const std::string& bundleName) const
{
    for (const auto& package : bundlePackages)
    {
        if (package->Holds(bundleName)) return package->downloadLocation;
        for (const std::string& bundle : package->bundleNames)
            if (std::ranges::count(Dependencies(bundle), bundleName)) return config->ManifestLocation();
    }
    log::Error("{}no package knows the bundle {}", HandlerTag, bundleName);
    return REMOTE;
}

bool AssetHandler::isBundleDownloaded(const std::string& bundleName) const
{
    return GetBundleLocation(bundleName) == CLIENT || deliveryAgent->IsDownloaded(bundleName);
}

bool AssetHandler::IsCurrent(const std::string& bundleName) const
{
    return GetBundleLocation(bundleName) == CLIENT ||
           deliveryAgent->IsCurrent(bundleName, Expected(bundleName), LoadedBundle(bundleName));
}

std::vector<std::string> AssetHandler::GetBundleNamesRequired(const std::vector<std::string>& assetNames) const
{
    std::vector<std::string> names;
    const auto add = [&](const std::string& name) {
        if (!std::ranges::count(names, name)) names.push_back(name);
    };
    for (const std::string& asset : assetNames)
    {
        const std::string bundle = GetBundleName(asset);
        if (bundle.empty() || !isInitialised) return {};
        add(bundle);
        std::ranges::for_each(Dependencies(bundle), add);
    }
    return names;
}

bool AssetHandler::IsAssetDownloaded(const std::string& assetName) const
{
    const auto required = GetBundleNamesRequired({assetName});
    return !required.empty() &&
           std::ranges::all_of(required, [&](const auto& name) { return isBundleDownloaded(name); });
}

bool AssetHandler::IsAssetPackDownloaded(const std::vector<std::string>& assetNames) const
{
    return std::ranges::all_of(assetNames, [&](const auto& name) { return IsAssetDownloaded(name); });
}

// ---- Getting it

std::shared_ptr<AssetRequest> AssetHandler::LoadAssetRequest(const std::string& assetName)
{
    return std::make_shared<AssetRequest>(*this, assetName, GetBundleName(assetName),
                                          LoadBundlePackRequest(GetBundleNamesRequired({assetName}), true));
}

std::shared_ptr<AssetPackRequest> AssetHandler::LoadAssetPackRequest(const std::vector<std::string>& assetNames)
{
    return std::make_shared<AssetPackRequest>(LoadBundlePackRequest(GetBundleNamesRequired(assetNames), true));
}

const BundlePackageConfig* AssetHandler::Package(const std::string& packageName) const
{
    for (const auto& package : bundlePackages)
        if (package->packageName == packageName) return package;
    log::Error("{}No Bundle pack found with name {}", HandlerTag, packageName);
    return nullptr;
}

std::shared_ptr<BundlePackRequest> AssetHandler::LoadBundlePackRequest(const std::string& packageName)
{
    const auto* package = Package(packageName);
    return LoadBundlePackRequest(package ? package->bundleNames : std::vector<std::string>(), false);
}

std::shared_ptr<BundlePackRequest> AssetHandler::LoadBundlePackRequest(const std::vector<std::string>& bundleNames,
                                                                       bool loadDownloadedBundles)
{
    return std::make_shared<BundlePackRequest>(*this, GetBundlePriorityQueue(bundleNames, loadDownloadedBundles));
}

std::optional<BundlePriorityQueue> AssetHandler::GetBundlePriorityQueue(const std::vector<std::string>& bundleNames,
                                                                        bool loadDownloadedBundles) const
{
    if (!assetBundleManifest) return std::nullopt;
    BundlePriorityQueue queue;
    for (const std::string& name : bundleNames)
    {
        if (!loadDownloadedBundles && isBundleDownloaded(name) && IsCurrent(name)) continue;
        for (const std::string& dependency : Dependencies(name)) queue.Add(dependency, 0);
        queue.Add(name, GetBundlePriority(name));
    }
    return queue;
}

int AssetHandler::GetBundlePriority(const std::string& bundleName) const
{
    const auto package =
        std::ranges::find_if(bundlePackages, [&](const auto& each) { return each->Holds(bundleName); });
    return package == bundlePackages.end() ? 0 : config->GetPriority(**package);
}

std::shared_ptr<BundleRequest> AssetHandler::LoadBundleRequest(const std::string& bundleName)
{
    auto& request = activeBundleRequests[bundleName];
    if (request) return request;
    request = deliveryAgent->GetBundleRequest(bundleName, GetBundleLocation(bundleName) == CLIENT, true);
    const BundlePointer loaded = LoadedBundle(bundleName);
    request->SetKnown(Expected(bundleName), loaded, loaded && IsCurrent(bundleName));
    request->OnCompleted.Add(nullptr, [this, bundleName](const BundlePointer& bundle) {
        BundleDownloaded(bundleName, bundle);
        activeBundleRequests.erase(bundleName);
    });
    request->OnFailed.Add(nullptr, [this, bundleName](const std::string&) { activeBundleRequests.erase(bundleName); });
    return request;
}

void AssetHandler::GetSize(const std::string& bundleName, std::function<void(int64_t)> done) const
{
    const int64_t known = Expected(bundleName).size;
    known > 0 ? done(known) : deliveryAgent->GetSize(bundleName, std::move(done));
}

void AssetHandler::StopDownload()
{
    for (const auto& [name, request] : std::map(activeBundleRequests)) request->Stop();
}

// ---- Bundles that are loaded

BundlePointer AssetHandler::LoadedBundle(const std::string& bundleName) const
{
    const auto found = cachedAssetBundles.find(bundleName);
    return found == cachedAssetBundles.end() ? nullptr : found->second.assetBundle;
}

BundlePointer AssetHandler::LoadedBundleOf(const std::string& assetName) const
{
    const std::string bundle = GetBundleName(assetName);
    const auto isLoaded = [&](const std::string& name) { return LoadedBundle(name) != nullptr; };
    return std::ranges::all_of(Dependencies(bundle), isLoaded) ? LoadedBundle(bundle) : nullptr;
}

void AssetHandler::BundleDownloaded(const std::string& bundleName, const BundlePointer& bundle)
{
    const auto [loaded, isNew] = cachedAssetBundles.try_emplace(bundleName, bundle, 1, Dependencies(bundleName));
    isNew ? OnBundleLoaded() : void(++loaded->second.references);
}

void AssetHandler::UnloadBundle(const std::string& bundleName, bool force, bool unloadDependencies)
{
    const auto found = cachedAssetBundles.find(bundleName);
    if (found == cachedAssetBundles.end() || (!force && --found->second.references > 0)) return;
    const BundleContainer gone = std::move(found->second);
    cachedAssetBundles.erase(found);
    gone.assetBundle->Close();
    if (unloadDependencies)
        for (const std::string& dependency : gone.dependencies) UnloadBundle(dependency, false, false);
}

void AssetHandler::UnloadAllBundles(const std::string& packageName)
{
    if (const auto* package = Package(packageName))
        for (const std::string& bundle : package->bundleNames) UnloadBundle(bundle, false, false);
}

void AssetHandler::Discard(const std::string& assetName)
{
    for (const std::string& bundle : GetBundleNamesRequired({assetName}))
    {
        UnloadBundle(bundle, true, false);
        if (GetBundleLocation(bundle) == REMOTE) deliveryAgent->Delete(bundle);
    }
}
