// For a city that is too large to be there all at once, and for what stands only in lessons.
#pragma once

#include "engine/physics/collider.h"

// In the background. Nothing happens for one that is there or on its way, or without a name.
void AddCityPart(const std::string& scene);

// A volume across a road: the player's car brings the part of the city that lies ahead, and takes away the one behind it.
class SeamlessLevelManager : public Component
{
    COMPONENT(SeamlessLevelManager)

public:
    bool createCity = false, createRoadSigns = false;
    bool destroyCity = false, destroyRoadSigns = false; // a moment later
    bool isFade = false;                                // the city comes in place of all else, with its signs

    void LoadCity();
    void LoadRoadSigns();
    void DestroyCity();
    void DestroyRoadSigns();

private:
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
};

// On signs of a lesson that the free drive does without.
class freeDriveRoadsignsDisable : public Component
{
    COMPONENT(freeDriveRoadsignsDisable)

private:
    void OnStart() override;
};
