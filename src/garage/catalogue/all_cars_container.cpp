#include "garage/catalogue/all_cars_container.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(AllCarsContainer, allCars)

void AllCarsContainer::OnCreate()
{
    // Metres above the first slot.
    constexpr std::array<float, 11> positionOffsets{0, 0, 0.13f, 0.11f, 0, 0, 0, 0, 0.13f, 0, 0};
    Newest::OnCreate();
    Owner().SetLocalScale(Vector3(1));
    for (size_t i = 0; i < std::min(allCars.size(), positionOffsets.size()); ++i)
    {
        allCars[i]->SetPosition(allCars[0]->Position() + Up * positionOffsets[i]);
        allCars[i]->SetLocalRotation(allCars[0]->LocalRotation());
    }
}
