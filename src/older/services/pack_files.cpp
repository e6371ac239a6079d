/*
 * Brings a pack from a server or a folder to its place on the disk. Fetch first writes to a file
 * with a name of its own, and only a complete one goes through PutInPlace to the final name. How
 * it went is left in the shared Transfer, whose error the caller reads once the routine has ended.
 * The file helpers take error codes, so that a failing disk gives a result and not an exception.
 */
#include "older/services/pack_files.h"

#include "engine/core/workers.h"
#include "engine/storage/files.h"

namespace fs = std::filesystem;

namespace
{

constexpr std::string_view OfThisDevice = "file://";

fs::path PackCache() { return files::DataFolder() / "pack_cache"; }

bool CopyFile(const std::string& from, const std::string& to)
{
    std::error_code error;
    // Its error needs no look: without the folder, the copy fails and returns false.
    fs::create_directories(fs::path(to).parent_path(), error);
    return fs::copy_file(from, to, fs::copy_options::overwrite_existing, error);
}

}

std::string packs::FileOf(const std::string& name)
{
    return files::Inside(files::DataFolder() / "packs", name).value_or("").string();
}

bool packs::IsHere(const std::string& file)
{
    std::error_code error;
    return fs::is_regular_file(file, error);
}

void packs::Delete(const std::string& file)
{
    std::error_code error;
    fs::remove(file, error);
}

std::string packs::CachedFile(const std::string& address, int version)
{
    return (PackCache() / fmt::format("{}_{}", fs::path(address).filename().string(), version)).string();
}

void packs::ClearCache()
{
    std::error_code error;
    fs::remove_all(PackCache(), error);
}

Routine packs::Fetch(std::string address, std::string file, ExpectedFile expected, std::shared_ptr<Transfer> transfer)
{
    static int count = 0; // several may fetch the same file at once
    // The count keeps their unfinished files apart: "van.new1", "van.new2".
    const std::string fresh = fmt::format("{}.new{}", file, ++count);
    transfer->error = file.empty() ? "its name is refused" : "";
    if (file.empty()) co_return;
    if (address.starts_with(OfThisDevice))
    {
        const auto copy = [from = address.substr(OfThisDevice.size()), fresh] { return CopyFile(from, fresh); };
        if (!co_await InBackground(copy)) transfer->error = "there is no such file";
    }
    else
    {
        const auto request = std::make_shared<WebRequestDownload>(address, fresh, DownloadConfig::Own());
        if (expected.size > 0) request->largest = expected.size;
        request->OnFailed.Add(nullptr, [transfer](const std::string& reason) { transfer->error = reason; });
        transfer->request = request;
        request->Send();
        // The plain pointer holds while the routine waits, because `request` lives in it until the
        // end.
        const IRequest* sent = request.get();
        co_await Until([sent] { return sent->IsCompleted() || sent->IsFailed(); });
    }
    if (!transfer->error.empty()) co_return;
    const auto put = [fresh, file, sha256 = expected.sha256] { return PutInPlace(fresh, file, sha256); };
    if (!co_await InBackground(put)) transfer->error = "it is not the file that it should be";
}
