#include "ui/garage/base_garage.h"

#include "content/asset_bundle_download_manager.h"
#include "content/bundles/asset_handler.h"
#include "core/once.h"
#include "core/open_screens.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/game_constants.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/line_renderer.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_disposer.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/catalogue/car_type_data.h"
#include "garage/catalogue/packaged_car.h"
#include "levels/level_data_manager.h"
#include "ui/garage/category_button.h"
#include "ui/popups/download_popups.h"

SCENE_FIELDS(BaseGarage, _vehicleChanged, _categoryChanged, sold, categories, carSpawnPoint, camera, buttons,
             GarageGreetingsPopup, speedbarvalue, AutoAdjustCam)
SCENE_NEEDS(BaseGarage, categories, carSpawnPoint, camera, buttons)
SCENE_OPERATIONS(BaseGarage, _Next, _Previous, ReInit, CoinPurchaseButton, BluePrintPurchaseButton, KeyPurchaseButton,
                 WatchVideoToUnlockCar, WatchVideoToTestDriveCar, TestDriveCar, SelectCar, DownloadCar, OpenStore)

using namespace KRVGameConstants;

namespace
{

const CarList& CarsOf(VehicleCategory category)
{
    static const CarList none;
    const auto cars = CarDynamicData::Instance();
    return cars ? cars->SortedCategoryCars[static_cast<size_t>(category)].SortedCarsList : none;
}

// 0 where it isn't among them.
int PlaceOf(const CarList& cars, const std::string& name)
{
    const auto found = std::ranges::find_if(cars, [&](const auto& car) { return car->CarName == name; });
    return found == cars.end() ? 0 : static_cast<int>(found - cars.begin());
}

// Cars that were bought before colours came with them.
void CatchUpColors()
{
    const bool isOldSave = !isNewUser && oldAppVersion < 1.4f && Once("CarColor_UpdatedTo1_2");
    if (!isOldSave && isUnlockingCarUnlockColors != 1) return;
    for (int color = 1; isOldSave && color <= 3; ++color) IsColorUnlocked(DefaultCar, color) = true;
    for (const std::string& car : CarDynamicData::Ids())
        if (IsCarUnlocked(car)) UnlockCarColors(car);
}

// It stands on its wheels without driving or falling.
void PutOnShow(Object& car)
{
    if (auto* body = car.Get<RigidBody>()) body->SetKinematic(true);
    auto* control = car.Get<VehicleControl>();
    if (!control) return;
    control->SetEnabled(false);
    Object* shadow = car.Find("Body/Shadow");
    if (!shadow) return;
    shadow->SetLocalScale(shadow->LocalScale() * Vector3(1.25f, 1, 1.12f)); // lamps near the car throw wider ones
    shadow->Get<LineRenderer>()->color.a = 1;
}

}

// ---- The visit

void BaseGarage::OnCreate()
{
    CarShowcase::OnCreate();
    _inst = this;
    OpenScreens::Add(GameScreen::Garage, *this);
    if (const auto constants = GameConstants::Instance()) constants->currentScene = GameConstants::Scenes::CAR_SELECT;
}

void BaseGarage::OnStart()
{
    const std::string source = std::exchange(garageSource, "garage");
    opening(Once("ftue_open_garage"), source); // who has been here needs no invitation
    if (source == "pause_screen")
    {
        cameFromStreet = chapterMode == ChapterMode::FreeDrive;
        const int purse = ScoreManager::GetCoinBalance();
        earnedInStreet = purse - driveResult.purseBefore.value_or(purse);
    }
    CatchUpColors();
    if (GarageGreetingsPopup) GarageGreetingsPopup->SetActive(std::exchange(isGarageGreeting, false));
    AssetHandler::Instance().OnBundleLoaded.Add(this, &BaseGarage::ShowIfItCame);
    AssetBundleDownloadManager::StartBackgroundDownloadingDLCCars();
    if (!CarDynamicData::Find(KRVGameConstants::CurrentCar)) car_turn::Choose(DefaultCar);
    CarDynamicData::UnlockByExperience(); // also of a driver rank that a result has yet to tell, with its cars
    if (isTestDriving && !IsTestDriveDone) CarDynamicData::KeepTestDrive(KRVGameConstants::CurrentCar); // it may wait
    CarCategoryChanged.Add(this, &BaseGarage::TellCategory);
    categories->scrolled.Add(this, &BaseGarage::ChooseShelf);
    OpenAtOwnCar(neighbours.CategoryOfCar(KRVGameConstants::CurrentCar).value_or(VehicleCategory::Economy));
    if (!CarsDynamicData.empty()) StartRoutine(TakeNewCatalogue());
}

// The cars from outside may have changed since they were read.
Routine BaseGarage::TakeNewCatalogue()
{
    const std::string shown = Record() ? Record()->CarName : "";
    isCarsDynamicDataLoaded = false;
    co_await CarDynamicData::Instance()->LoadGarageData();
    if (const auto car = CarDynamicData::Find(shown))
        Open(car->CarCategory, PlaceOf(CarsOf(car->CarCategory), shown), "");
    else
        OpenAtOwnCar(VehicleCategory::Economy);
}

void BaseGarage::OnDestroy()
{
    CarShowcase::OnDestroy();
    AssetBundleDownloadManager::StopBackgroundDownloadingDLCCars();
    EndVisit();
}

void BaseGarage::EndVisit()
{
    car_turn::End(CarTurn::Linked);
    car_turn::End(CarTurn::Offered);
}

bool BaseGarage::BackToStreet() const
{
    if (!cameFromStreet || !levels::Restart()) return false;
    drive::GoOn(ScoreManager::GetCoinBalance() - earnedInStreet);
    return true;
}

// ---- Leafing

const CarList& BaseGarage::LocalGarageOrder() const { return CarsOf(category); }

std::shared_ptr<DynamicCarProperties> BaseGarage::Record() const
{
    const CarList& cars = LocalGarageOrder();
    return index < std::ssize(cars) ? cars[static_cast<size_t>(index)] : nullptr;
}

std::shared_ptr<DynamicCarProperties> BaseGarage::Car() const { return _currentVisibleCar ? Record() : nullptr; }

void BaseGarage::SetCarCategory(VehicleCategory wanted)
{
    if (wanted != category) OpenAtOwnCar(wanted);
}

void BaseGarage::OpenAtOwnCar(VehicleCategory wanted)
{
    Open(wanted, PlaceOf(CarsOf(wanted), KRVGameConstants::CurrentCar), "category_button");
}

VehicleCategory BaseGarage::CategoryAt(int shelf) const
{
    return categories->categoryButtons[static_cast<size_t>(shelf)]->Get<CategoryButton>()->CarCategory;
}

int BaseGarage::OpenShelf() const
{
    int shelf = 0;
    while (shelf + 1 < std::ssize(categories->categoryButtons) && CategoryAt(shelf) != category) ++shelf;
    return shelf;
}

// An empty one is passed over.
void BaseGarage::ChooseShelf(int shelf)
{
    const int count = static_cast<int>(categories->categoryButtons.size());
    const int way = shelf == (OpenShelf() + 1) % count ? 1 : count - 1;
    for (int i = 0; i < count && CarsOf(CategoryAt(shelf)).empty(); ++i) shelf = (shelf + way) % count;
    const VehicleCategory wanted = CategoryAt(shelf);
    if (leafing < 0) return Open(wanted, static_cast<int>(CarsOf(wanted).size()) - 1, "previous_category");
    Open(wanted, 0, leafing > 0 ? "next_category" : "category_button");
}

void BaseGarage::Open(VehicleCategory wanted, int at, const char* button)
{
    if (!CarsOf(wanted).empty())
    {
        category = wanted;
        SetCurrentCarCategory(std::string(EnumName(category)));
        Show(at, button);
    }
    categories->SnapToElement(OpenShelf());
}

void BaseGarage::Leaf(int step)
{
    const int next = index + step;
    if (next >= 0 && next < std::ssize(LocalGarageOrder()))
        return Show(next, step > 0 ? "next_button" : "previous_button");
    leafing = step;
    step > 0 ? categories->CategoryScrollUp() : categories->CategoryScrollDown();
    leafing = 0;
}

void BaseGarage::Show(int at, const char* button)
{
    Last_Current_Index = index = at;
    if (*button) seen(*Record(), button); // else the player has seen it already
    PutOnTurntable();
    ReInit();
    ReadNextCars();
}

void BaseGarage::PutOnTurntable()
{
    const Ref<Object> before = std::exchange(_currentVisibleCar, {});
    _currentCarScript = {};
    if (const Object* prefab = PackagedCar(Record()->CarName))
    {
        _currentVisibleCar = Instantiate(*prefab, &carSpawnPoint->Owner(), [this](Object& car) {
            car.SetLocalPosition(Up * Record()->spawnPointHeight_garage);
            car.SetLocalAngles({});
            car.SetActive(false);
        });
        carSpawnPoint->Choose(index, *_currentVisibleCar);
        PutOnShow(*_currentVisibleCar);
        _currentCarScript = _currentVisibleCar->Get<Cars>();
    }
    if (before) CarDisposer::QueueForDispose(*before);
}

void BaseGarage::DownloadCar()
{
    const int cars = std::max(AssetBundleDownloadCarCount.Get(), 1); // this one at least
    AssetBundleDownloadManager::LoadCars(
        CarDynamicData::Instance()->GetNextAssetBundleCarNames(Record()->CarName, cars));
}

void BaseGarage::ShowIfItCame()
{
    if (_currentVisibleCar || !Record() || !PackagedCar(Record()->CarName)) return;
    PutOnTurntable();
    ReInit();
}

// Those that may be asked for next: its neighbours, and the first of each category.
void BaseGarage::ReadNextCars() const
{
    std::vector<std::string> next;
    const auto read = [&](const CarList& cars, int at) {
        if (at >= 0 && at < std::ssize(cars) && !cars[static_cast<size_t>(at)]->isAssetBundle)
            next.push_back(CarDynamicData::LocalResourcePath + cars[static_cast<size_t>(at)]->CarName);
    };
    read(LocalGarageOrder(), index + 1);
    read(LocalGarageOrder(), index - 1);
    for (const auto& shelf : CarDynamicData::Instance()->SortedCategoryCars) read(shelf.SortedCarsList, 0);
    resources::LoadAhead(next);
}

void BaseGarage::ReInit()
{
    const auto car = Record();
    if (!car) return;
    GarageCamMargin = car->GarageCamMargin;
    HeightOffset = car->heightOffset;
    _vehicleChanged(*car);
}

int BaseGarage::NextCategory(const std::string& name, int step)
{
    constexpr int Count = static_cast<int>(VehicleCategory::Sport) + 1;
    const int from = static_cast<int>(ParseEnum<VehicleCategory>(name).value_or(VehicleCategory::Economy));
    for (int i = 1; i < Count; ++i)
        if (const int next = (from + i * (Count + step)) % Count; !CarsOf(static_cast<VehicleCategory>(next)).empty())
            return next;
    return from;
}

void BaseGarage::OpenStore() const { neighbours.OpenStore(StorePreference::COINS); }

int BaseGarage::GetSpeedBars(int speed) const
{
    return static_cast<int>(std::ceil(static_cast<float>(speed) / speedbarvalue));
}

std::string BaseGarage::FormatBytes(int64_t bytes)
{
    std::string size = GetBytesStr(static_cast<double>(bytes), 2);
    const size_t unit = size.find(' ');
    size_t end = size.find_last_not_of('0', unit - 1) + 1;
    if (size[end - 1] == '.') --end;
    return size.erase(end, unit - end);
}

void BaseGarage::OnFrame()
{
    const auto car = Car();
    if (!car) return;
    const float share = 1 - std::exp(-8 * time::Delta());
    if (!AutoAdjustCam) PlaceCamera(*car, share);
    camera->fieldOfView = Lerp(camera->fieldOfView, newFOV, share);
}

void BaseGarage::PlaceCamera(const DynamicCarProperties& car, float share)
{
    const CarTypeData& view = CarTypeData::Of(car.CarType);
    Object& place = camera->Owner();
    Vector3 seenFrom = view.camTargetPositon;
    seenFrom.z = std::min(seenFrom.z, -1.25f * GetCurrentCarLength()); // a limousine is longer than others of its type
    constexpr float Roof = 7; // metres: the camera goes up as the player drags it
    if (const float lean = -place.Parent()->Forward().y; lean > 0)
        seenFrom.z = std::max(seenFrom.z, (seenFrom.y - Roof) / lean);
    place.SetLocalPosition(Lerp(place.LocalPosition(), seenFrom, share));
    constexpr float Aim = 0.5f, AimAbovePalette = 0.12f; // metres: the lower, the higher the car stands in the picture
    camera->lookOffset.y = Lerp(camera->lookOffset.y, buttons->Owner().IsActive() ? Aim : AimAbovePalette, share);
    constexpr float Narrow = 1.25f; // an upright window shows less of what lies beside the middle
    newFOV = view.garageFOV * (screen::IsUpright() ? Narrow : 1);
}
