#include "engine/storage/files.h"

#include "engine/core/log.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <limits>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace engine
{

namespace
{
std::filesystem::path dataFolder;
int lock = -1; // the folder, opened

std::filesystem::path PlayersFolder()
{
    const char* shared = std::getenv("XDG_DATA_HOME");
    if (shared && shared[0] == '/') return std::filesystem::path(shared) / "driving-school";
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home ? home : ".") / ".local/share/driving-school";
}
}

const std::filesystem::path& files::DataFolder()
{
    if (dataFolder.empty()) dataFolder = PlayersFolder();
    std::error_code error;
    std::filesystem::create_directories(dataFolder, error);
    if (error) log::Error("the data folder {} can't be made: {}", dataFolder.string(), error.message());
    return dataFolder;
}

void files::SetDataFolder(std::filesystem::path folder) { dataFolder = std::move(folder); }

bool files::LockDataFolder(std::chrono::seconds patience)
{
    // The system lets go of the lock when the game ends, however it ends. A folder that can't be locked, or isn't
    // there, is no reason not to play.
    lock = open(DataFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const auto isFree = [] { return flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; };
    for (const auto end = std::chrono::steady_clock::now() + patience; !isFree();)
    {
        if (std::chrono::steady_clock::now() >= end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    return true;
}

void files::UnlockDataFolder() { close(std::exchange(lock, -1)); }

std::optional<std::filesystem::path> files::Inside(const std::filesystem::path& folder, std::string_view name)
{
    while (name.starts_with('/')) name.remove_prefix(1);
    if (name.find('\0') != std::string_view::npos) return std::nullopt; // the system would read only what stands before
    const std::filesystem::path way(name), normal = way.lexically_normal();
    if (std::ranges::find(way, "..") != way.end() || !normal.has_filename() || normal == ".") return std::nullopt;
    return folder / way;
}

std::optional<std::string> files::Read(const std::filesystem::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    if (!stream || std::filesystem::is_directory(file)) return std::nullopt;
    std::string content(std::istreambuf_iterator<char>(stream), {});
    if (stream.bad()) return std::nullopt;
    return content;
}

namespace
{
std::error_code Rename(const std::filesystem::path& finished, const std::filesystem::path& file)
{
    std::error_code error;
    std::filesystem::rename(finished, file, error);
    return error;
}

bool WriteWhole(const std::filesystem::path& file, std::string_view content, decltype(&Rename) replace)
{
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    auto unfinished = file;
    unfinished += ".new";
    std::ofstream stream(unfinished, std::ios::binary | std::ios::trunc);
    stream.write(content.data(), static_cast<std::streamsize>(content.size()));
    stream.close();
    if (stream)
    {
        error = replace(unfinished, file);
        if (!error) return true;
    }
    log::Error("{} can't be written: {}", file.string(), error ? error.message() : std::strerror(errno));
    std::filesystem::remove(unfinished, error);
    return false;
}
}

bool files::Write(const std::filesystem::path& file, std::string_view content)
{
    return WriteWhole(file, content, &Replace);
}

bool files::WriteCache(const std::filesystem::path& file, std::string_view content)
{
    return WriteWhole(file, content, &Rename);
}

std::error_code files::Replace(const std::filesystem::path& finished, const std::filesystem::path& file)
{
    std::error_code error;
    const int opened = open(finished.c_str(), O_RDONLY | O_CLOEXEC);
    if (opened < 0 || fsync(opened) != 0) error.assign(errno, std::generic_category());
    if (opened >= 0) close(opened);
    return error ? error : Rename(finished, file);
}

uint64_t files::FreeSpace(const std::filesystem::path& folder)
{
    std::error_code error;
    auto space = std::filesystem::space(folder, error);
    return error ? std::numeric_limits<uint64_t>::max() : space.available;
}

}
