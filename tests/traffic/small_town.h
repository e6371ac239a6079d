// A town of one block, without houses: West Street, North Street, East Street and South Street lie around it, each 200 m
// long, and Side Road leads away from its north-east corner.
#pragma once

#include "city/road_graph.h"
#include "support/engine_test.h"

class SmallTownTest : public AssetTest
{
protected:
    // `objects` stand in the scene beside the town.
    explicit SmallTownTest(const std::string& objects = "")
    {
        std::filesystem::create_directories(folder / "resources");
        for (const auto& entry : std::filesystem::directory_iterator(std::filesystem::absolute(own / "resources")))
            if (entry.path().filename() != "City")
                std::filesystem::create_symlink(entry.path(), folder / "resources" / entry.path().filename());
        std::filesystem::create_directory_symlink(std::filesystem::absolute(own / "settings"), folder / "settings");
        Write("resources/City/Block.city", "street \"West Street\" 0,0 0,200\n"
                                           "street \"North Street\" 0,200 200,200\n"
                                           "street \"East Street\" 200,200 200,0\n"
                                           "street \"South Street\" 200,0 0,0\n"
                                           "street \"Side Road\" 200,200 400,200\n");
        std::filesystem::create_directories(folder / "scenes");
        std::filesystem::create_symlink(std::filesystem::absolute(own / "scenes/MiniMapScene.scene.json"),
                                        folder / "scenes/MiniMapScene.scene.json");
        WriteScene("Town", R"({"template": "Services"},
            {"name": "City", "components": [{"type": "City", "map": "City/Block"}]})" +
                               (objects.empty() ? "" : "," + objects));
        LoadScene("Town");
    }

    static const city::RoadGraph& Roads() { return *city::RoadGraph::Current(); }
    static std::string StreetOf(int lane) { return Roads().streets[Roads().lanes[lane].street]; }
};
