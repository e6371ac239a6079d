#include "play/level/game_play_manager.h"

#include "city/city.h"
#include "content/load_dynamic_data.h"
#include "core/once.h"
#include "core/open_screens.h"
#include "core/state/cars.h"
#include "core/state/city_level.h"
#include "core/state/drive_result.h"
#include "core/state/game_constants.h"
#include "core/state/level_tables.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/storage/save_state.h"
#include "framework/game/game_manager.h"
#include "framework/items/level_manager.h"
#include "framework/localisation/global_localisation.h"
#include "garage/car_turn.h"
#include "garage/catalogue/all_cars_container.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/catalogue/packaged_car.h"
#include "play/kinds/drive_kind.h"
#include "rules/goals/compass.h"
#include "rules/instructor/tutorials.h"
#include "rules/zones/judge.h"
#include "services/firebase_helper.h"
#include "traffic/driving/city_drivers.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/characters/in_game_character_settings.h"
#include "vehicle/characters/ps_character_animation_settings.h"
#include "vehicle/characters/vehicle_character_settings.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_sound.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

SCENE_FIELDS(GamePlayManager, allParkings, arrow, maxDamage, maxTimeInSeconds, hasTimer, isTimetrial, isRaining,
             CarSpawned, DriveBegins)
SCENE_OPERATIONS(GamePlayManager, StartLevel, WinTheGame, LoseTheGame, TimeUp)

namespace
{

Stored<int> PlayCount{"playcount", 0};
constexpr float RoomToPark = 14; // metres; two places before and behind a bay too
constexpr const char* HasSeenStart = "seen_getting_in";

// Between two parked cars, or in a car park.
bool IsTooLargeToPark(const std::string& car)
{
    constexpr float Longest = 5.3f; // metres; a minibus gets stuck between two cars
    const auto catalogue = CarDynamicData::Instance();
    const Object* form = PackagedCar(car);
    return (catalogue && catalogue->GetCurrentCarType(car) == VehicleTypes::MONSTER_CAR) ||
           (form && CityDrivers::FormOfPlayers(*form).length > Longest);
}

// From the second time on, people get in faster while the player holds the accelerator or a finger on the screen. Once the car
// obeys him, it would drive as much faster.
Routine Hurry(GamePlayManager& level)
{
    constexpr float Haste = 8;
    for (;; co_await NextFrame())
    {
        const bool isReady = level.myCar && level.myCar->activeControl;
        const bool isUrged = !isReady && (input::Axis("Vertical") > 0 || !input::Touches().empty());
        isUrged ? time::Hold(level, Haste) : time::Release(level);
    }
}

}

Ref<GamePlayManager> GamePlayManager::Instance()
{
    return dynamic_cast<GamePlayManager*>(LevelController::Instance().Get());
}

void GamePlayManager::OnCreate()
{
    Newest::OnCreate();
    OpenScreens::Add(GameScreen::Level, *this);
    preferences::CopyLog(); // behind the loading screen
    ResetResult();
    gameModePlayed = chapterMode;
    const auto* lesson = chapterMode == ChapterMode::Career ? dynamic_cast<CampusLevel*>(SelectedOf<Level>()) : nullptr;
    if (lesson) difficultyPlayed = lesson->Difficulty;
    const std::string car = CurrentCar;
    LendCar(lesson ? lesson->VehicleName : "");
    if (isTestDriving) CountTestDrive(car);
    LastPlayedLevelNo = CurrentLevelNumber();
    if (const auto constants = GameConstants::Instance()) constants->currentScene = GameConstants::Scenes::LEVEL_SELECT;
    FillHealth();
    SetUpGoals();

    scenes::AddInBackground({std::begin(PartsOfEveryLevel), std::end(PartsOfEveryLevel)}); // their files have been read
    ThisDrive().Begin();
    levelBegan();
}

// Nothing of the last level counts for this one.
void GamePlayManager::ResetResult()
{
    levelEnd = gameOver = false;
    GameConstants::signaldemage = 0;
    if (!driveResult.goesOn) coinsEarned_OpenWorld = bluePrintsEarned_Openworld = earnedOnRoad = 0;
    drive::Begin(ScoreManager::GetCoinBalance());
    judge::ForgetDeeds();
}

// An unknown one is not lent. One that is still to be downloaded, the player's own too, gives way to another for this drive, and so does
// a large one where there is little room to park.
void GamePlayManager::LendCar(const std::string& carOfLevel)
{
    const bool isLent = !carOfLevel.empty() && CarDynamicData::Find(carOfLevel);
    CarAtHand car = AtHand(isLent ? carOfLevel : CurrentCar);
    const bool isTight = std::ranges::any_of(allParkings, [](const Ref<MainParker>& goal) { return goal->IsTight(); });
    if (!isLent && isTight && IsTooLargeToPark(car.id))
    {
        const auto name = [](const std::string& id) { return GlobalLocalisation::GetTextOrKey(id); };
        car = {DefaultCar, GlobalLocalisation::FormatText("CarTooLarge.StandIn", {name(car.id), name(DefaultCar)})};
    }
    newsOfCar = car.notice;
    if (!isLent && newsOfCar.empty()) return;
    if (newsOfCar.empty() && car.id != CurrentCar) newsOfCar = GlobalLocalisation::GetTextOrKey("CarLent");
    LoanedVehicleName = car.id;
    car_turn::Begin(CarTurn::Lent, car.id);
}

// Where the level lends another car, this one is still to be tried.
void GamePlayManager::CountTestDrive(const std::string& car)
{
    const preferences::Together start;
    isTestDriveNew = !IsTestDriveDone;
    IsTestDriveDone = true;
    if (!LoanedVehicleName.empty())
        CarDynamicData::KeepTestDrive(car);
    else if (const auto cars = CarDynamicData::Instance())
        isTestDriveNew |= cars->UpdateTestDriveBalance(car, isTestDriveNew);
}

void GamePlayManager::OnDestroy()
{
    car_turn::End(CarTurn::Lent);
    constexpr float Try = 30;                                            // metres
    const bool endsByLeaving = gameModePlayed == ChapterMode::FreeDrive; // after an hour, too
    const bool hasTurnedBack = IsUndecided() && (!endsByLeaving || driven < Try);
    if (hasTurnedBack && isTestDriving && isTestDriveNew) CarDynamicData::GiveBackTestDrive(CurrentCar);
    level_sound::muteEffects(false); // the introduction and the pause have muted the menus too
    Newest::OnDestroy();
}

void GamePlayManager::SetUpGoals()
{
    numberOfParkings = static_cast<int>(allParkings.size());
    for (int i = 0; i < numberOfParkings; ++i) allParkings[i]->myParkingNumber = i;
    if (allParkings.empty()) return;
    for (const auto& goal : allParkings)
    {
        goal->Owner().SetActive(true); // situations hide theirs where no level asks for it
        if (!goal->_checkpoint) city::City::MakeRoom(goal->Owner().Position(), RoomToPark);
    }
    currentParkingspot = allParkings[0]->Owner();
    if (arrow) arrow->SetPosition(currentParkingspot->Position() + Up * ArrowHeight);
    if (!LevelTable<int>(ChapterMode::Career, "_star_1").Has(1)) LoadDynamicData::LoadValuesOffline(); // a level alone
    totalNoOfRules = LevelTable<int>(chapterMode, "_rules").Of(CurrentLevelNumber(), 0);
}

void GamePlayManager::OnStart()
{
    SpawnCar();
    PlayCount = PlayCount + 1;
    GamePlayCounter = GamePlayCounter + 1;
    AnalyticsEvent("gameplay").With("gplay_count", GamePlayCounter.Get()).SendWithNext();
    SetQualitySettings();
}

void GamePlayManager::SetQualitySettings() const
{
    constexpr std::array SightOfTier{0.7f, 0.85f, 1.0f}; // by the device's tier
    if (Camera* camera = Camera::Main()) camera->layerDistanceScale = SightOfTier[Clamp(QLevel, 0, 2)];
    constexpr float Haze = 150; // metres to half the view. Fog is thicker: that counts, and stays
    if (Daylight* daylight = Daylight::Current(); daylight && daylight->fogDistance > Haze && QLevel == 0)
        daylight->fog = false;
}

void GamePlayManager::SpawnCar() { StartRoutine(BringCar()); }

Routine GamePlayManager::BringCar()
{
    constexpr float Fall = 0.4f, Patience = 1.5f; // seconds
    constexpr float Rest = 0.05f;                 // metres per second
    PlaceCar(PlayersCar());
    const double begin = time::RealNow();
    co_await RealSeconds(Fall);
    co_await Until([this, begin] {
        return !myCar || length(myCar->myRigidbody->Velocity()) < Rest || time::RealNow() - begin > Patience;
    });
    isCarThere = true;
    CarSpawned();
}

void GamePlayManager::PlaceCar(const Object& carTemplate)
{
    constexpr float Drop = 0.55f; // metres that it falls onto its wheels
    const Object& slot = *AllCarsContainer::Instance()->allCars.at(0);
    city::City::MakeRoom(slot.Position(), RoomToPark); // people walk round the car to get in
    Object& car = Instantiate(carTemplate, slot.Position() + Up * Drop, slot.Rotation());
    car.name = car.tag = "Player";
    car.SetActive(true);
    myCar = car.Get<VehicleControl>();
    myCar->reverseGearActive = false;
    if (currentGameState == AllGameStates::WAITING) FillHealth();

    FitBays(car);
    if (!allParkings.empty()) Instantiate(*resources::Load<Object>("Goals/Compass"), &car);
    if (isRaining)
        if (Object* rain = FindObject("Rain")) rain->SetParent(&car);
}

void GamePlayManager::InstantiateAssetBundleCar(const std::string& carName)
{
    if (currentGameState != AllGameStates::WAITING || !myCar || carName == CurrentCar) return;
    car_turn::End(CarTurn::Lent);
    LoanedVehicleName.clear();
    LendCar(carName == CurrentCar ? "" : carName);
    const Ref<Object> before = myCar->Owner();
    PlaceCar(PlayersCar());
    before->SetActive(false); // this frame is still drawn
    before->Destroy();
}

// At the side of the street there is room for a truck, too.
void GamePlayManager::FitBays(const Object& car) const
{
    for (const auto& goal : allParkings)
        if (goal->FitTo(CityDrivers::FormOfPlayers(car).length))
            city::City::MakeRoom(goal->Owner().Position(), RoomToPark);
}

// In extreme levels one scratch is the end.
void GamePlayManager::FillHealth()
{
    if (const auto record = CarDynamicData::Find(CurrentCar)) maxDamage = record->Health;
    maxDamage = std::max(maxDamage, 1);
    currentDamage = gameMode == GameMode::Extreme ? 1 : maxDamage;
}

void GamePlayManager::WhenCarIsThere(Tracked* owner, std::function<void()> handler)
{
    isCarThere ? handler() : void(CarSpawned.Add(owner, std::move(handler)));
}

void GamePlayManager::StartLevel() { StartRoutine(BeginDrive()); }

Routine GamePlayManager::BeginDrive()
{
    currentGameState = AllGameStates::INGAME;
    if (const auto run = LevelManager::Instance()) run->StartLevel();
    if (BeginsAgain() && !Tutorialmanager::Instance()) cockpit.StaysReady(); // the first lesson asks for both again
    DriveBegins();
    RoutineHandle haste;
    if (WasOnce(HasSeenStart)) haste = StartRoutine(Hurry(*this));
    co_await EndOfFrame();
    if (const auto camera = MyCarCamera::Instance()) co_await camera->StartActiveCamera();
    // Passengers sit down first, and a pause holds the car.
    co_await Until([this] { return time::Scale() > 0 && (!myCar || myCar->activeControl); });
    haste.Stop();
    time::Release(*this);
    Once(HasSeenStart);
    if (const auto hud = DrivingHud::Instance())
    {
        hud->ShowOnScreenUI();
        if (!newsOfCar.empty()) hud->ShowNotificationPanel(Mood::Happy, {newsOfCar, ""});
    }
    if (!isNightScene()) co_return;
    // They come once in a life: not behind the hint of the belt, or the panel with the controls.
    co_await Until([this] {
        const auto hud = DrivingHud::Instance();
        return cockpit.Belt().IsOn() && !(hud && hud->IsInFirstDriveTutorial());
    });
    if (const auto tips = NightTutorial::Instance()) tips->Display(), tips->HideDelay();
}

void GamePlayManager::CheckParkingSpotType(int parkingNo)
{
    auto* spot = parkingNo < numberOfParkings ? allParkings[parkingNo]->Get<PSCharacterAnimationSettings>() : nullptr;
    const auto car = VehicleCharacterSettings::Instance();
    if (!spot || !car || !car->_characterManager) return;
    InGameCharacterSettings& group = *car->_characterManager;
    if (spot->parkType == ParkingType::EXIT) group.StartRoutine(group.VehicleEnter(0.2f));
    if (spot->parkType == ParkingType::ENTER) group.SetEntryPositionFromParking(spot->EntryExitPos());
}

void GamePlayManager::ShowCompass(bool show)
{
    if (const auto compass = Compass::Instance()) compass->Owner().SetActive(show);
}

void GamePlayManager::OnPause(bool) { cockpit.ReleasePedals(); }
void GamePlayManager::OnFocus(bool) { cockpit.ReleasePedals(); }
