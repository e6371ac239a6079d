// A file in the data folder that takes one line after the other and stays small: when it is full it becomes
// the old one (name.1.jsonl), and the old one goes.
#pragma once

#include <filesystem>
#include <nlohmann/json.hpp>
#include <string_view>

namespace platform
{

class Journal
{
public:
    static constexpr size_t FullSize = 512 * 1024; // bytes

    explicit Journal(std::string_view name);

    // With the time. False, with a line in the log, where the file can't be written.
    bool Add(const nlohmann::ordered_json& entry);

private:
    std::filesystem::path file, oldFile;
};

}
