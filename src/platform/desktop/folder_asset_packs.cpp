#include "platform/desktop/folder_asset_packs.h"

#include "engine/core/assets.h"
#include "engine/core/workers.h"
#include "engine/storage/files.h"
#include "platform/later.h"

namespace platform
{

namespace fs = std::filesystem;

namespace
{

// None for a name that would lead out of the folder.
std::optional<fs::path> Shipped(std::string_view pack)
{
    return files::Inside(resources::AssetFolder() / "packs", pack);
}
std::optional<fs::path> Retrieved(std::string_view pack) { return files::Inside(files::DataFolder() / "packs", pack); }

bool IsFolder(const std::optional<fs::path>& folder)
{
    std::error_code ignored;
    return folder && fs::is_directory(*folder, ignored);
}

// Under another name first, so that half a pack is never taken for a whole one. Answers with what went wrong.
std::string Copy(const fs::path& from, const fs::path& to)
{
    std::error_code problem;
    fs::path half = to;
    half += ".part";
    fs::remove_all(half, problem);
    fs::create_directories(half, problem);
    if (!problem) fs::copy(from, half, fs::copy_options::recursive, problem);
    if (!problem) fs::rename(half, to, problem);
    return problem ? problem.message() : "";
}

}

bool FolderAssetPacks::IsDownloaded(std::string_view pack) const { return IsFolder(Retrieved(pack)); }

void FolderAssetPacks::GetSize(std::string_view pack, std::function<void(std::optional<uint64_t>)> done)
{
    std::optional<uint64_t> size;
    if (const auto folder = Shipped(pack); IsFolder(folder))
    {
        size = 0;
        for (const auto& entry : fs::recursive_directory_iterator(*folder))
            if (entry.is_regular_file()) *size += entry.file_size();
    }
    AnswerLater(done, size);
}

std::shared_ptr<PackRetrieval> FolderAssetPacks::Retrieve(std::string_view pack)
{
    auto& latest = retrievals[std::string(pack)];
    if (auto running = latest.lock(); running && running->status == PackRetrieval::Status::Retrieving)
    {
        running->cancelled = false; // it is wanted again
        return running;
    }
    auto retrieval = std::make_shared<PackRetrieval>();
    latest = retrieval;
    auto finish = [retrieval](const std::string& error) {
        retrieval->error = retrieval->cancelled ? "Cancelled" : error;
        retrieval->progress = 1;
        retrieval->status = retrieval->error.empty() ? PackRetrieval::Status::Available : PackRetrieval::Status::Failed;
    };
    const auto from = Shipped(pack), to = Retrieved(pack);
    retrieval->folder = to.value_or("");
    if (IsFolder(to))
        Later([finish] { finish(""); });
    else if (IsFolder(from))
    {
        retrieval->status = PackRetrieval::Status::Retrieving;
        RunInBackground([from = *from, to = *to] { return Copy(from, to); }, finish);
    }
    else
        Later([finish] { finish("PackUnavailable"); });
    return retrieval;
}

void FolderAssetPacks::Remove(std::string_view pack, std::function<void(bool)> done)
{
    const auto folder = Retrieved(pack);
    std::error_code problem;
    if (folder) fs::remove_all(*folder, problem);
    AnswerLater(done, folder && !problem);
}

void FolderAssetPacks::AskForMobileData(std::function<void(bool)> done) { AnswerLater(done, true); }

}
