// A city of a few streets, with the signs and lights of the game's own.
#pragma once

#include "city/road_graph.h"
#include "support/engine_test.h"

class SmallCityTest : public AssetTest
{
protected:
    // The plan, and what stands in the scene beside the city.
    void Build(const std::string& plan, const std::string& objects = "")
    {
        std::filesystem::create_directories(folder / "resources");
        std::filesystem::create_directory_symlink(std::filesystem::absolute(own / "settings"), folder / "settings");
        for (const auto& entry : std::filesystem::directory_iterator(own / "resources"))
            if (entry.path().filename() != "City")
                std::filesystem::create_symlink(std::filesystem::absolute(entry.path()),
                                                folder / "resources" / entry.path().filename());
        Write("resources/City/Town.city", plan);
        Write("resources/City/Kit.asset.json", R"({"type": "CityKit", "sign": "template:Props/CitySign",
            "trafficLight": "template:Props/TrafficLight", "trafficLightArm": "template:Props/TrafficLightArm",
            "walkLight": "template:Props/WalkLight"})");
        WriteScene("Town",
                   R"({"template": "Services"}, {"template": "World/City"})" + (objects.empty() ? "" : ", " + objects));
        LoadScene("Town");
    }
    const city::RoadGraph& Roads() const { return *city::RoadGraph::Current(); }
};
