#include "ui/title/main_menu.h"

#include "core/open_screens.h"
#include "core/state/cars.h"
#include "core/state/run.h"
#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/catalogue/car_type_data.h"

SCENE_FIELDS(MainMenuManager, AutoAdjustCam)

using namespace KRVGameConstants;

void MainMenuManager::OnCreate()
{
    CarShowcase::OnCreate();
    OpenScreens::Add(GameScreen::MainMenu, *this);
    if (IsTestDriveDone) car_turn::End(CarTurn::Tried);
    IsTestDriveDone = false;
}

Object* MainMenuManager::CurrentCar() const
{
    const auto car = Cars::Instance();
    return car ? &car->Owner() : nullptr;
}

// The camera stands back from large cars, and higher for tall ones: else the title would cover their roofs. Where one reads from the
// right it also steps aside: else the way on, which then stands on the left, would cover the people.
void MainMenuManager::OnFrame()
{
    Camera* camera = Camera::Main();
    const auto car = CarDynamicData::Find(KRVGameConstants::CurrentCar);
    if (!camera || !car) return;
    GarageCamMargin = car->GarageCamMargin;
    HeightOffset = car->heightOffset;
    if (AutoAdjustCam)
    {
        camera->fieldOfView = Lerp(camera->fieldOfView, newFOV, Clamp01(time::Delta()));
        return;
    }
    Object& place = camera->Owner();
    const bool isFirst = !home;
    if (isFirst) home = place.LocalPosition();
    const float back = (CarTypeData().distance - CarTypeData::Of(car->CarType).distance) / 3;
    constexpr float Aside = -1.05f; // metres; in an upright window the way on stands below them
    constexpr float Usual = 1.7f;   // metres from the ground to the roof
    const float side = Canvas::readsFromRight && !screen::IsUpright() ? Aside : 0;
    const float higher = std::max(GetCurrentCarBounds().Max().y - Usual, 0.0f) / (screen::IsUpright() ? 1.5f : 4);
    const Vector3 wanted = *home + place.LocalRotation() * Vector3(side, higher, std::min(back, 0.0f) - higher);
    place.SetLocalPosition(Lerp(place.LocalPosition(), wanted, isFirst ? 1 : Clamp01(time::Delta())));
}
