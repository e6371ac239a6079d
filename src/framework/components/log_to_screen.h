// Shows the latest lines of the log over the game, for developers. The template Debug/LogToScreen holds it with its
// texts and buttons.
#pragma once

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/object.h"

#include <deque>
#include <optional>
#include <string>

namespace engine
{
class Text;
}

namespace framework
{

class LogToScreen : public Component
{
    COMPONENT(LogToScreen)

public:
    int MaxLines = 30;
    bool DebugBuildsOrEditorOnly = true; // its object goes unless a developer has started the game
    Ref<Text> Output;

private:
    void OnCreate() override;
    void OnEnable() override { log.emplace(); }
    void OnLateFrame() override;
    void OnDisable() override { log.reset(); }

    std::optional<log::Follower> log;
    static inline std::deque<std::string> lines; // of all scenes
};

}
