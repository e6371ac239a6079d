#include "framework/components/log_to_disk.h"

#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/storage/files.h"

#include <fmt/chrono.h>

namespace framework
{

SCENE_FIELDS(LogToDisk, LogFileName, DebugBuildsOnly)

void LogToDisk::GameSetup()
{
    if (DebugBuildsOnly && !app::IsDevelopmentEditor()) return;
    SingletonPersistant::GameSetup();
    if (auto path = files::Inside(files::DataFolder(), LogFileName)) file.open(*path);
}

void LogToDisk::OnEnable()
{
    if (file.is_open()) log.emplace();
}

void LogToDisk::OnDisable()
{
    WriteErrors();
    log.reset();
}

void LogToDisk::WriteErrors()
{
    if (!log) return;
    for (const log::Line& line : log->Take())
        if (line.level == log::Level::Error)
        {
            const std::time_t now = std::chrono::system_clock::to_time_t(time::Date());
            file << fmt::format("Logged at: {:%Y-%m-%d %H:%M:%S} - Log Desc: {} - Trace: {} - Type: {}\n",
                                fmt::localtime(now), line.text, line.trace, EnumName(line.level))
                 << std::flush;
        }
}

}
