// Writes the errors of the log to a file in the game's data folder, anew in every run.
#pragma once

#include "engine/core/log.h"
#include "framework/game/singleton.h"

#include <fstream>
#include <optional>
#include <string>

namespace framework
{

class LogToDisk : public SingletonPersistant<LogToDisk>
{
    COMPONENT(LogToDisk)

public:
    std::string LogFileName = "log.txt";
    bool DebugBuildsOnly = true; // does nothing unless a developer has started the game

private:
    void GameSetup() override;
    void OnEnable() override;
    void OnLateFrame() override { WriteErrors(); }
    void OnDisable() override;
    void WriteErrors();

    std::ofstream file;
    std::optional<log::Follower> log; // while it is enabled
};

}
