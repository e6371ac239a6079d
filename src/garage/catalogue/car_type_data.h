// How cameras frame the cars of one body type: CarTypeData/SUV and so on.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/math.h"
#include "garage/catalogue/car_record.h"

class CarTypeData : public DataAsset
{
    SCENE_CLASS(CarTypeData)

public:
    static CarTypeData& Of(VehicleTypes type); // the usual numbers where the type has none of its own

    // ---- The car on show: degrees and metres

    float pitchAngle = -0.5f, height = 1.3f;
    float yawAngle_side_initial = 160;
    float inGameFOV = 45;
    float distance = 6;

    // ---- Its driver

    float charactercampitchAngle = -1.3f, charactercamheight = 1.5f;
    float characteryawangle = 110;
    float characterdistance = 6;

    // ---- The garage

    Vector3 camTargetPositon{0, 1.3f, -6}; // of the camera, from the car
    float garageFOV = 45;

    void Init(); // the usual numbers again, but for distances and the driver's yaw
};
