#include "garage/catalogue/car_type_data.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(CarTypeData, pitchAngle, height, yawAngle_side_initial, inGameFOV, distance, charactercampitchAngle,
             charactercamheight, characteryawangle, characterdistance, camTargetPositon, garageFOV)

CarTypeData& CarTypeData::Of(VehicleTypes type)
{
    static CarTypeData usual;
    auto* own = resources::Load<CarTypeData>("CarTypeData/" + std::string(EnumName(type)));
    return own ? *own : usual;
}

void CarTypeData::Init()
{
    const CarTypeData usual;
    pitchAngle = usual.pitchAngle;
    height = usual.height;
    yawAngle_side_initial = usual.yawAngle_side_initial;
    inGameFOV = usual.inGameFOV;
    charactercampitchAngle = usual.charactercampitchAngle;
    charactercamheight = usual.charactercamheight;
    camTargetPositon = usual.camTargetPositon;
    garageFOV = usual.garageFOV;
}
