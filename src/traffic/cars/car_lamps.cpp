#include "traffic/cars/car_lamps.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"

SCENE_FIELDS(CarLamps, headLamps, tailLamps, brakeLamps, leftBlinkers, rightBlinkers)

void CarLamps::Show(const traffic::Driver& driver, bool isNight, float beat)
{
    constexpr double Flashes = 1.5; // a second
    const bool isLit = std::fmod((engine::time::Now() + beat) * Flashes, 1.0) < 0.5;
    const std::pair<engine::Ref<engine::Object>&, bool> lamps[] = {{headLamps, isNight},
                                                                   {tailLamps, isNight},
                                                                   {brakeLamps, driver.IsBraking()},
                                                                   {leftBlinkers, isLit && driver.indicates < 0},
                                                                   {rightBlinkers, isLit && driver.indicates > 0}};
    for (const auto& [lamp, on] : lamps)
        if (lamp && lamp->IsSwitchedOn() != on) lamp->SetActive(on);
}
