#include "debug/car_tests.h"

#include "core/state/progress.h"
#include "debug/level_tests.h"
#include "engine/core/assets.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/offers/car_upsell_system.h"
#include "vehicle/cameras/car_camera_system.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/looks/car_customisation.h"

SCENE_FIELDS(CarUITest3D, _Spawners, _CarNameToSpawn, name)
SCENE_OPERATIONS(CarUITest3D, NextCar, PrevCar)
SCENE_FIELDS(CarCustomisationTester, OptionControl, SpoilerColorPicker, ResetButton, CurrentMode, label)
SCENE_NEEDS(CarCustomisationTester, OptionControl)
SCENE_OPERATIONS(CarCustomisationTester, SetColorOption, SetDecalOption, SetRimOption, SetNeonOption, SetSpoilerOption,
                 ResetOptions, EnableFreeCam, RevertBackCam, PreviousCam)
SCENE_FIELDS(CarFallTest, carsContainer, carNames, totalNumOfCars, lastProblemCarNum, autoStart, localKeyPressAgain,
             counter, temp, loggedProblem, dropped)
SCENE_OPERATIONS(CarFallTest, Begin, keyPress)
SCENE_FIELDS(MainMenuCarSpawnTest, index, carSpawner, spawnPoint, isNextPressed, isPrevPressed, shown)
SCENE_NEEDS(MainMenuCarSpawnTest, carSpawner, spawnPoint)
SCENE_OPERATIONS(MainMenuCarSpawnTest, Next, Prev)

namespace
{
const Object* TemplateOf(const std::string& car)
{
    return resources::Load<Object>(CarDynamicData::LocalResourcePath + car);
}
}

void CarUITest3D::OnCreate()
{
    CheatModeButtonBase::OnCreate();
    for (CarSpawner* spawner : FindComponents<CarSpawner>()) _Spawners.emplace_back(spawner);
}

void CarUITest3D::OnStart()
{
    const std::vector<std::string> ids = CarDynamicData::Ids();
    const auto first = std::ranges::find(ids, _CarNameToSpawn);
    if (first != ids.end()) _CurrentCarIndex = static_cast<int>(first - ids.begin());
    Spawn();
}

void CarUITest3D::Step(int by)
{
    const std::vector<std::string> ids = CarDynamicData::Ids();
    const int count = static_cast<int>(ids.size());
    if (count == 0) return;
    _CurrentCarIndex = ((_CurrentCarIndex + by) % count + count) % count;
    _CarNameToSpawn = ids[_CurrentCarIndex];
    Spawn();
}

bool CarUITest3D::SpawnElsewhere() const
{
    if (_Spawners.empty()) return false;
    for (VehicleControl* car : FindComponents<VehicleControl>()) Destroy(&car->Owner());
    for (const auto& spawner : _Spawners)
        if (spawner) spawner->InstantiateVehiclePrefab(_CarNameToSpawn, {});
    return true;
}

void CarUITest3D::Spawn()
{
    for (const auto& child : Owner().Children()) Destroy(child);
    const Object* car = TemplateOf(_CarNameToSpawn);
    if (!car) return log::Warning("no template for {}", _CarNameToSpawn);
    if (!SpawnElsewhere()) Instantiate(*car, &Owner());
    const auto record = CarDynamicData::Find(_CarNameToSpawn);
    if (name) name->SetText(fmt::format("{} {}", _CurrentCarIndex + 1, record ? record->CarName : _CarNameToSpawn));
}

// ---- Options

void CarCustomisationTester::SetOption(bool on, CustomiseOptions kind)
{
    if (!on) return;
    CurrentMode = kind;
    OptionControl->changed.Clear();
    OptionControl->changed.Add(this, [this](int option) { Show(option); });
    Show(OptionControl->Selected());
    if (ResetButton && kind != CustomiseOptions::COLORS)
    {
        ResetButton->clicked.Clear();
        ResetButton->clicked.Add(this, [this, kind] { ResetOptions(kind); });
    }
    if (const auto car = CarCustomisation::Instance(); car && SpoilerColorPicker && kind == CustomiseOptions::SPOILERS)
    {
        SpoilerColorPicker->onColorPicked.Clear();
        SpoilerColorPicker->pickedColor =
            car->Swatch(CustomiseOptions::COLORS, car->Options() ? car->Options()->Painted() : 0);
    }
    PreviousCam();
}

void CarCustomisationTester::Show(int option) const
{
    if (const auto car = CarCustomisation::Instance()) car->Show(CurrentMode, option);
    if (label) label->SetText(fmt::format("{} {}", KindOf(CurrentMode).word, option + 1));
}

void CarCustomisationTester::ResetOptions(CustomiseOptions kind)
{
    const auto car = CarCustomisation::Instance();
    if (car && kind != CustomiseOptions::COLORS) car->Show(kind, -1);
}

void CarCustomisationTester::EnableFreeCam()
{
    CancelCall("PreviousCam");
    if (const auto cameras = CarCameraSystem::Instance()) cameras->EnableFreeLookCamera();
}

void CarCustomisationTester::RevertBackCam() { CallLater("PreviousCam", 2); }

void CarCustomisationTester::PreviousCam() const
{
    const auto cameras = CarCameraSystem::Instance();
    if (!cameras) return;
    switch (CurrentMode)
    {
    case CustomiseOptions::COLORS: return cameras->EnableDefaultCamera();
    case CustomiseOptions::DECALS: return cameras->EnableDecalCam();
    case CustomiseOptions::RIMS: return cameras->EnableWheelCam();
    case CustomiseOptions::SPOILERS: return cameras->EnableSpoilerCam();
    case CustomiseOptions::NEONS: return cameras->EnableFreeLookCamera();
    }
}

// ---- One car after the other

void CarFallTest::OnStart()
{
    if (autoStart) Begin();
}

void CarFallTest::Begin()
{
    StopRoutines();
    if (temp) Destroy(temp.Get());
    StartRoutine(Walk());
}

Routine CarFallTest::Walk()
{
    constexpr float Hurry = 6; // times as fast
    time::Hold(*this, Hurry);
    for (Object* child : Owner().Children()) child->SetActive(true);
    do {
        Answer(fmt::format("LEVELNO, {}", KRVGameConstants::CurrentLevelNumber()));
        if (const auto level = LevelController::Instance(); level && level->myCar) Destroy(&level->myCar->Owner());
        const std::vector<std::string> cars = carNames.empty() ? CarDynamicData::Ids() : carNames;
        const int count = static_cast<int>(cars.size());
        const int end = totalNumOfCars > 0 ? std::min(totalNumOfCars, count) : count;
        for (counter = 0; counter < end; ++counter) co_await Drop(cars[counter]);
        if (!LevelController::Instance()) break;
        KeepAcrossScenes(Owner());
        co_await level_tests::WinAndGoOn();
    } while (LevelController::Instance());
    for (Object* child : Owner().Children()) child->SetActive(false);
    dropped("");
    time::Release(*this);
}

Routine CarFallTest::Drop(std::string id)
{
    constexpr float High = 0.55f, Rest = 3; // metres, seconds
    const Object* prefab = TemplateOf(id);
    if (!prefab)
    {
        log::Warning("CARSTATUS, <color=red> DEBUG Automation can't find the car </color>CARNAME, {}", id);
        prefab = TemplateOf(KRVGameConstants::DefaultCar);
    }
    const auto slots = carsContainer ? carsContainer : AllCarsContainer::Instance();
    const Object& place = slots && !slots->allCars.empty() ? *slots->allCars.front() : Owner();
    const Vector3 ground = place.Position();
    temp = Instantiate(*prefab, ground + Up * High, place.Rotation());
    dropped(id);
    if (const auto level = LevelController::Instance()) level->myCar = temp->Get<VehicleControl>();
    co_await Seconds(Rest);
    if (!temp) co_return;
    if (temp->Up().y > 0.95f && std::abs(temp->Position().y - ground.y) < High)
        Answer("CARSTATUS, <color=green>--- car is Okay! : </color> CARNAME, " + id);
    else
    {
        lastProblemCarNum = counter;
        loggedProblem = true;
        log::Warning("{} doesn't stand", id);
    }
    temp->SetActive(false); // at once: the next one falls there
    Destroy(temp.Get());
}

// ---- The cars on offer

void MainMenuCarSpawnTest::OnStart()
{
    const auto car = CarDynamicData::Find(KRVGameConstants::CurrentCar);
    Vector3 place = spawnPoint->LocalPosition();
    place.y = car ? car->spawnPointHeight : 0;
    spawnPoint->SetLocalPosition(place);
}

void MainMenuCarSpawnTest::Next()
{
    const int count = static_cast<int>(CarUpsellSystem::CarUpsellOrder.size());
    if (index >= count) return void(index = count - 1);
    Spawn();
    ++index;
}

void MainMenuCarSpawnTest::Prev()
{
    if (--index < 0) return void(index = 0);
    Spawn();
}

void MainMenuCarSpawnTest::Spawn() const
{
    const std::string id = CarUpsellSystem::CarUpsellOrder.at(index);
    const auto car = CarDynamicData::Find(id);
    for (Object* old : spawnPoint->Children()) old->SetActive(false), old->Destroy();
    Vector3 place = spawnPoint->LocalPosition();
    place.y = car ? car->spawnPointHeight : 0;
    spawnPoint->SetLocalPosition(place);
    carSpawner->InstantiateVehiclePrefab(id, [](Object&) {
        if (const auto cameras = CarCameraSystem::Instance()) cameras->EnableClassicCam_MainMenu();
    });
    shown(fmt::format("Offer {}: {}", index + 1, id));
}
