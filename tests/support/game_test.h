// A running game with a game manager, its items and their configuration, in a folder of authored data for the
// test.
#pragma once

#include "framework/game/game_manager.h"
#include "framework/items/character.h"
#include "framework/items/item_messages.h"
#include "framework/items/level.h"
#include "framework/items/player.h"
#include "framework/items/world.h"
#include "support/engine_test.h"

class GameTest : public AssetTest
{
protected:
    // Starts the game, or starts it again, with these settings of the manager: "\"PlayerCount\": 2".
    framework::GameManager& Start(const std::string& settings = "")
    {
        if (framework::GameManager::IsActive()) Restart();
        WriteScene("Game", "{\"name\": \"Game\", \"components\": [{\"type\": \"GameManager\"" +
                               (settings.empty() ? "" : ", " + settings) + "}]}");
        LoadScene("Game");
        return *framework::GameManager::Instance();
    }
};
