#include "freedrive/pass/free_drive_gameplay_interval_manager.h"

#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "freedrive/pass/entry_pass.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(FreeDriveGameplayIntervalManager, countDownTimer, timeUp, CountDownTimerObject, RewardPanel, timerText,
             RewardText, CharacterImage, teamoneHappy, teamtwoHappy, uIManager, reviveDialog, pauseDialog)
SCENE_OPERATIONS(FreeDriveGameplayIntervalManager, StartTimer, SetupTimerUI, DelayStartFuelBar, StartInterstitial)

void FreeDriveGameplayIntervalManager::OnCreate()
{
    Newest::OnCreate();
    if (countDownTimer <= 0) countDownTimer = OpenWorldVariables::OpenWorldInterstitialTimer;
    if (CharacterImage)
        CharacterImage->sprite = KRVGameConstants::SelectedInstructorGroup == 0 ? teamoneHappy : teamtwoHappy;
    SetupTimerUI();
}

void FreeDriveGameplayIntervalManager::StartTimer()
{
    driven = 0;
    IsTimerActive = true;
    SetupTimerUI();
}

void FreeDriveGameplayIntervalManager::SetupTimerUI() const
{
    if (CountDownTimerObject) CountDownTimerObject->SetActive(IsTimerActive);
    if (timerText) timerText->SetText(FloatToTime(std::max(countDownTimer - driven, 0.0f), "#00:00"));
}

void FreeDriveGameplayIntervalManager::DelayStartFuelBar() { StartRoutine(StartSoon()); }
void FreeDriveGameplayIntervalManager::StartInterstitial() { StartRoutine(HideReward()); }

Routine FreeDriveGameplayIntervalManager::StartSoon()
{
    co_await Seconds(7);
    const bool knowsControls = preferences::Has("intTutorialOpenWorld");
    const bool isFreeDrive = drive::IsFree();
    if (knowsControls && isFreeDrive && KRVGameConstants::OpenWorlDIntervalStarted) StartTimer();
}

Routine FreeDriveGameplayIntervalManager::HideReward()
{
    co_await Seconds(4);
    if (RewardPanel) RewardPanel->SetActive(false);
}

void FreeDriveGameplayIntervalManager::OnFrame()
{
    const auto level = LevelController::Instance();
    if (!level || level->currentGameState != AllGameStates::INGAME) return;
    if (driven == 0)
    {
        entry_pass::Use();
        StartTimer();
    }
    driven += time::Delta();
    if (timerText) SetupTimerUI();
    if (driven < countDownTimer || OpenWorldVariables::isMissionActive) return;
    driven = 0;
    timeUp();
}

std::string FreeDriveGameplayIntervalManager::FloatToTime(float toConvert, std::string_view format)
{
    struct Layout
    {
        std::string_view name;
        int minutes, seconds, fraction; // digits; 0: left out
    };
    constexpr Layout Layouts[] = {
        {"0:00.00", 1, 2, 2},   {"0:00.0", 1, 2, 1}, {"0:00.000", 1, 2, 3}, {"#0:00.00", 1, 2, 2}, {"#0:00.0", 1, 2, 1},
        {"#0:00.000", 1, 2, 3}, {"#0:00", 1, 2, 0},  {"#00:00", 2, 2, 0},   {"00.00", 0, 2, 2},    {"00.0", 0, 2, 1},
        {"00.000", 0, 2, 3},    {"#0.0", 0, 1, 1},   {"#00.000", 0, 2, 3}};
    const auto* layout = std::ranges::find(Layouts, format, &Layout::name);
    if (layout == std::end(Layouts)) return "error";

    const int whole = static_cast<int>(std::floor(toConvert));
    std::string text = fmt::format("{:0{}}", whole % 60, layout->seconds);
    if (layout->minutes > 0) text = fmt::format("{:0{}}:{}", whole / 60, layout->minutes, text);
    if (layout->fraction == 0) return text;
    const float parts = std::pow(10.0f, static_cast<float>(layout->fraction));
    const int fraction = static_cast<int>(std::floor(std::fmod(toConvert * parts, parts)));
    return fmt::format("{}{}{:0{}}", text, layout->minutes > 0 ? '.' : ':', fraction, layout->fraction);
}
