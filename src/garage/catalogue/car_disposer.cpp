#include "garage/catalogue/car_disposer.h"

#include "core/open_screens.h"
#include "engine/core/assets.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"

SCENE_FIELDS(CarDisposer, WaitTimeToDispose)

void CarDisposer::QueueForDispose(Object& car)
{
    constexpr size_t DisposingCapacity = 10; // cars; from then on leafing postpones nothing
    constexpr float Aside = 50;              // metres: waiting cars must not touch the one on show
    if (carsToDispose.size() < DisposingCapacity) lastDisposeCarTime = time::RealNow();
    car.SetPosition(car.Position() + car.Right() * Aside);
    car.SetActive(false);
    carsToDispose.emplace_back(car);
}

// Those of an earlier visit went with their scene.
void CarDisposer::OnCreate()
{
    carsToDispose.clear();
    lastDisposeCarTime = 0;
}

void CarDisposer::OnFrame()
{
    if (!OpenScreens::Has(GameScreen::Garage)) return;
    if (time::RealNow() - lastDisposeCarTime < WaitTimeToDispose)
        isDisposing = false;
    else if (!std::exchange(isDisposing, true))
        StartRoutine(Dispose());
}

Routine CarDisposer::Dispose()
{
    while (!carsToDispose.empty() && isDisposing)
    {
        const Ref<Object> car = carsToDispose.front();
        carsToDispose.pop_front();
        if (!car) continue; // it went with its scene
        car->Destroy();
        co_await NextFrame();
        resources::UnloadUnused();
        co_await NextFrame();
    }
    isDisposing = false;
}
