// The game's own city without houses, and the player's car.
#pragma once

#include "support/engine_test.h"

class BareCityTest : public AssetTest
{
protected:
    BareCityTest()
    {
        for (const char* name : {"resources", "settings"})
            std::filesystem::create_directory_symlink(std::filesystem::absolute(own / name), folder / name);
        WriteScene("Bare", R"({"template": "Services"},
            {"name": "City", "components": [{"type": "City", "map": "City/Town"}]},
            {"name": "Player", "template": "CarsPrefab/hm_hbk_011", "tag": "Player"})");
        LoadScene("Bare");
    }
};
