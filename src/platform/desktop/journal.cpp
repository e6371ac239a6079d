#include "platform/desktop/journal.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/storage/files.h"

#include <fmt/chrono.h>
#include <fstream>

namespace platform
{

using engine::files::DataFolder;

Journal::Journal(std::string_view name)
    : file(DataFolder() / "journals" / fmt::format("{}.jsonl", name)),
      oldFile(DataFolder() / "journals" / fmt::format("{}.1.jsonl", name))
{
}

bool Journal::Add(const nlohmann::ordered_json& entry)
{
    auto now = std::chrono::floor<std::chrono::seconds>(time::Date());
    nlohmann::ordered_json whole{{"time", fmt::format("{:%FT%TZ}", now)}};
    whole.update(entry);
    const std::string line = whole.dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace) + '\n';

    std::error_code problem;
    std::filesystem::create_directories(file.parent_path(), problem);
    const auto size = std::filesystem::file_size(file, problem);
    if (!problem && size + line.size() > FullSize) std::filesystem::rename(file, oldFile, problem);
    std::ofstream stream(file, std::ios::binary | std::ios::app);
    if (stream << line && stream.flush()) return true;
    log::Warning("{} can't be written", file.string());
    return false;
}

}
