#include "rules/zones/seat_belt.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"

bool SeatBelt::PutOn()
{
    isOn = true;
    return !std::exchange(isSettled, true);
}

void SeatBelt::DriveOff(DrivingHud& hud)
{
    if (std::exchange(isSettled, true)) return;
    const bool isFirstLesson =
        KRVGameConstants::CurrentLevelNumber() == 1 && KRVGameConstants::gameMode == GameMode::Campus;
    const auto untilOn = [&](const LocalisableText& text) {
        const auto level = LevelController::Instance(); // the belt is a part of it
        return level ? Notice::Of(text).While(level, [this] { return !isOn; }) : Notice::Of(text);
    };
    if (!isFirstLesson)
        return judge::Blame(judge::Rule::SeatBelt, untilOn(hud.SeatBeltIndicatorText), nullptr, "Advice.SeatBelt");
    drive::HasFlaw("Advice.SeatBelt");
    hud.ShowNotificationPanel(Mood::Calm, untilOn(hud.SeatBeltNotificationText).Important());
}
