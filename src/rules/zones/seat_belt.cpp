#include "rules/zones/seat_belt.h"

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/settings.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/driving_hud.h"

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
    if (!isFirstLesson)
        return judge::Blame(judge::Rule::SeatBelt, Notice::Of(hud.SeatBeltIndicatorText), nullptr, "Advice.SeatBelt");
    drive::HasFlaw("Advice.SeatBelt");
    hud.ShowNotificationPanel(Mood::Calm, Notice::Of(hud.SeatBeltNotificationText), true);
}
