#include "framework/components/log_to_screen.h"

#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/ui/text.h"

namespace framework
{

SCENE_FIELDS(LogToScreen, MaxLines, DebugBuildsOrEditorOnly, Output)
SCENE_NEEDS(LogToScreen, Output)

void LogToScreen::OnCreate()
{
    if (DebugBuildsOrEditorOnly && !app::IsDevelopmentEditor()) Destroy(&Owner());
}

void LogToScreen::OnLateFrame()
{
    const auto added = log->Take();
    if (added.empty() || !Output) return;
    for (const log::Line& line : added)
    {
        lines.push_back(fmt::format("[{}] : {}", EnumName(line.level), line.text));
        if (!line.trace.empty()) lines.push_back(line.trace);
    }
    while (std::ssize(lines) > MaxLines) lines.pop_front();
    Output->SetText(fmt::format("{}", fmt::join(lines, "\n")));
}

}
