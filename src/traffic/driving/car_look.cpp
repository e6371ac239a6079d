#include "traffic/driving/car_look.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"

using namespace engine;

SCENE_FIELDS(CarLook, headLamps, tailLamps, brakeLamps, leftBlinkers, rightBlinkers, blueLight, wheels, horn)

void CarLook::Show(const traffic::Driver& driver, float steer, bool isDim, float beat)
{
    constexpr double Flashes = 1.5; // a second
    const bool isLit = std::fmod((time::Now() + beat) * Flashes, 1.0) < 0.5;
    const bool isShaken = driver.shaken > 0;
    const std::pair<Ref<Object>&, bool> lamps[] = {{headLamps, isDim},
                                                   {tailLamps, isDim},
                                                   {brakeLamps, driver.IsBraking()},
                                                   {leftBlinkers, isLit && (driver.indicates < 0 || isShaken)},
                                                   {rightBlinkers, isLit && (driver.indicates > 0 || isShaken)},
                                                   {blueLight, driver.isUrgent}};
    for (const auto& [lamp, on] : lamps)
        if (lamp && lamp->IsSwitchedOn() != on) lamp->SetActive(on);

    if (!wheels || !wheels->IsSwitchedOn()) return;
    const std::vector<Object*>& all = wheels->Children();
    const float radius = std::max(all[0]->LocalPosition().y, 0.1f);
    const float speed = driver.moved / traffic::Drivers::Tick; // below 0 while it backs up
    turned = Repeat(turned + glm::degrees(speed * time::Delta() / radius), 360);
    if (auto* engine = wheels->Get<AudioSource>()) engine->pitch = 0.7f + driver.speed / 18;
    const Quaternion roll = AngleAxis(turned, Right);
    for (size_t i = 0; i < all.size(); ++i) all[i]->SetLocalRotation(i < 2 ? AngleAxis(steer, Up) * roll : roll);
}

void CarLook::ComeClose(MeshRenderer* body, bool on)
{
    if (!wheels || !body || wheels->IsSwitchedOn() == on) return;
    wheels->SetActive(on);
    body->part = on ? "Body" : "Car"; // whose wheels are fixed
}

void CarLook::Honk()
{
    if (horn) horn->Play();
}
