#include "races/multiplayer_ai_color_switch.h"

#include "core/state/cars.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "vehicle/looks/car_customisation.h"

using namespace KRVGameConstants;

SCENE_FIELDS(MultiplayerAiColorSwitch)

void MultiplayerAiColorSwitch::SetRandomColor()
{
    const auto car = CarDynamicData::Find(OpponentCar());
    const int last = car ? static_cast<int>(car->ColorPricing.size()) - 1 : 0; // which is never chosen
    OpponentCarColorNo() = engine::random::Int(0, std::max(last - 1, 0));
}

void MultiplayerAiColorSwitch::DressShown(engine::Object& car)
{
    if (auto* looks = car.Get<CarCustomisation>()) looks->othersColor = OpponentCarColorNo();
    if (engine::Object* number = car.Find("Number")) number->Get<engine::MeshRenderer>()->part = "OpponentNumber";
}

void MultiplayerAiColorSwitch::OnStart()
{
    const auto car = CarDynamicData::Find(OpponentCar());
    const int color = OpponentCarColorNo(); // 0 is what the car came with
    if (car && color > 0 && color < std::ssize(car->ColorPricing))
        Get<CarModel>()->Repaint(car->ColorPricing[color].color);
}
