#include "play/level/level_displays.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/game_manager.h"
#include "framework/items/level_manager.h"
#include "framework/items/player.h"
#include "guidance/people_ahead.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

SCENE_FIELDS(ShowLevelRewardValue)
SCENE_FIELDS(LookAtCar)
SCENE_FIELDS(DistanceCalculator)
SCENE_FIELDS(ShowRulesInfo, TextFormat, forPlayer)
SCENE_FIELDS(ShowTimeInfo, TextFormat, onTheWay, forPlayer)
SCENE_FIELDS(BonusInfoObject, bonusObject, notBonusObject, BonusImage, extremeObject)
SCENE_FIELDS(DisplayPointer, pointingArrows)
SCENE_NEEDS(DisplayPointer, pointingArrows)
SCENE_OPERATIONS(DisplayPointer, EnablePointer)

void ShowRulesInfo::OnEnable()
{
    const int rules = forPlayer ? driveResult.PlayerRulesFollowed : driveResult.AIRulesFollowed;
    if (auto* text = Get<Text>()) text->SetText(TextFormat.FormatValue({rules}));
}

void ShowTimeInfo::OnEnable()
{
    const auto seconds = [](auto time) { return std::chrono::duration<float>(time).count(); };
    const float player = seconds(driveResult.PlayerFinishTime), opponent = seconds(driveResult.AIFinishTime);
    const float time = forPlayer ? player : opponent;
    const bool isClose = std::floor(player) == std::floor(opponent);
    const std::string shown = isClose ? fmt::format("{:.1f}", time) : std::to_string(static_cast<int>(time));
    if (auto* text = Get<Text>()) text->SetText(time > 0 ? TextFormat.FormatValue({shown}) : onTheWay.GetValue());
}

void BonusInfoObject::OnStart()
{
    const auto* level = LevelManager::Level();
    if (bonusObject) bonusObject->SetActive(isCurrentLevelTypeBonus && level && level->StarsWonCount() == 0); // once
    if (notBonusObject) notBonusObject->SetActive(!isCurrentLevelTypeBonus);
    if (extremeObject) extremeObject->SetActive(KRVGameConstants::gameMode == GameMode::Extreme);
    if (auto* image = Get<Image>(); image && isCurrentLevelTypeBonus) image->sprite = BonusImage;
}

void ShowLevelRewardValue::OnStart()
{
    const auto* level = LevelManager::Level();
    if (level) Get<Text>()->SetText(GlobalLocalisation::FormatText("Level.Bonus", {level->CoinTarget}));
}

void DisplayPointer::OnStart() { pointingArrows->SetActive(false); }

void DisplayPointer::EnablePointer(Object* target)
{
    pointing.Stop();
    pointingArrows->SetActive(true);
    pointing = StartRoutine(directToward(target));
}

Routine DisplayPointer::directToward(Ref<Object> target)
{
    constexpr double Time = 5; // seconds
    const auto level = LevelController::Instance();
    if (level) level->ShowCompass(false); // one arrow is enough
    constexpr float Near = 25;            // metres: it would stand before people who cross there
    const auto isNear = [this](Vector3 person) { return glm::distance(person, Owner().Position()) < Near; };
    for (const double end = time::Now() + Time; target && time::Now() < end; co_await NextFrame())
    {
        pointingArrows->SetActive(std::ranges::none_of(people_ahead::places, isNear));
        Owner().LookAt(target->Position());
        Owner().SetLocalAngles({0, Owner().LocalAngles().y, 0}); // it leans with its mount
    }
    pointingArrows->SetActive(false);
    if (level) level->ShowCompass(true);
}

void LookAtCar::OnFrame()
{
    const auto level = LevelController::Instance();
    if (!level || !level->myCar) return;
    const Vector3 car = level->myCar->Owner().Position();
    Owner().LookAt({car.x, Owner().Position().y, car.z});
}

void DistanceCalculator::OnStart()
{
    Player* player = SelectedOf<Player>();
    if (const Counter* driven = player ? player->GetCounter("DistanceDriven") : nullptr)
        distanceDriven = driven->FloatAmount();
}

void DistanceCalculator::OnFixedStep()
{
    const auto level = LevelController::Instance();
    if (level && level->myCar && level->myCar->activeControl)
        distanceDriven += level->myCar->speed * time::Delta() / 3600;
}

void DistanceCalculator::OnDisable()
{
    Player* player = SelectedOf<Player>();
    Counter* driven = player ? player->GetCounter("DistanceDriven") : nullptr;
    if (!driven) return;
    driven->Set(distanceDriven);
    player->UpdatePreferences();
}
