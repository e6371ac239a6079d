// Stands on the camera of a level and clears its sight of the player's car: trees, signs and vans in between turn
// see-through, and a house while the camera is inside, or while one of its balconies hides the car. So does all that hides
// those whom the car lets go first at a line. Only for cars that ask for it, and not while the camera looks out of them.
#pragma once

#include "vehicle/cameras/auto_transparent.h"

class ClearSight : public Component
{
    COMPONENT(ClearSight)

public:
    float DistanceToPlayer = 5; // metres ahead of the camera that are searched, and all the way to a car further off,
    float sightArea = 5;        // and how far around its line of sight, for what is as high as that
    LayerMask _layermask;       // of what may fade
    float largest =
        7; // only up to this size, metres from the middle to a corner: larger houses only as said above, and roads stay
    float XrayActivateDelay = 3; // seconds after the camera has come out of the car
    FadeSettings settings;

    void XrayOn() { isXRayOn = true; }

private:
    void OnFrame() override;
    std::vector<MeshRenderer*> BeforeCar(const Object& player) const;
    void Fade(const std::vector<MeshRenderer*>& things);

    Vector3 lastEye{0};
    std::vector<Ref<MeshRenderer>> beforeOthers;
    double nextLook = 0; // for them, seconds
    bool isXRayOn = false;
    bool isNormalCamMode = false; // looks at the car from outside; the search is on, or about to begin
};
