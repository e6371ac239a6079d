// The files that the game writes, each atomically: downloads, caches, pictures.
#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine::files
{

// Where the game keeps everything that it writes; made where it is missing. The player's own data folder,
// unless it was set to another.
const std::filesystem::path& DataFolder();
void SetDataFolder(std::filesystem::path folder);
// Keeps other games out of it for as long as this one runs. False where one is there already, and still is after so long.
bool LockDataFolder(std::chrono::seconds patience = {});
void UnlockDataFolder();

// The file below the folder that a name from outside means. None for a name that would lead out of it, or to the
// folder itself.
std::optional<std::filesystem::path> Inside(const std::filesystem::path& folder, std::string_view name);

// None where there is no such file, or it can't be read.
std::optional<std::string> Read(const std::filesystem::path& file);
// Writes under another name and renames, so that the file is whole whenever the game dies: the old one or the
// new one. Makes the folders above it. False, with a line in the log, where that fails.
bool Write(const std::filesystem::path& file, std::string_view content);
// The same without waiting for the disk. A power cut may leave anything there: for what can be made again, by a reader who notices.
bool WriteCache(const std::filesystem::path& file, std::string_view content);

// Puts a file that is finished in the place of another one, once the disk holds all of it: so both are whole after a power cut too.
std::error_code Replace(const std::filesystem::path& finished, const std::filesystem::path& file);

// Bytes that the game can still write there; without end where the system does not say.
uint64_t FreeSpace(const std::filesystem::path& folder);

}
