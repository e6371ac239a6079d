#include "freedrive/pass/wait_notice.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/pass/entry_pass.h"
#include "freedrive/rides/free_drive_reward.h"
#include "freedrive/rides/mission_manager.h"

SCENE_FIELDS(WaitNotice, notice, fare)
SCENE_NEEDS(WaitNotice, notice, fare)

void WaitNotice::Write()
{
    const bool isFreeDrive = drive::IsFree();
    const auto wait = isFreeDrive ? entry_pass::AfterLeaving() : RewardSystem::Wait();
    notice->Owner().SetActive(wait > RewardSystem::Wait());
    const bool isRide = KRVGameConstants::neighbours.IsMissionActive();
    const char* key = isRide ? "PauseWindow.WaitUnpaid" : "PauseWindow.Wait";
    notice->SetText(GlobalLocalisation::FormatText(key, {dates::WaitText(wait)}));
    fare->Owner().SetActive(isRide);
    if (!isRide) return;
    const std::string goal = GlobalLocalisation::GetTextOrKey(MissionManager::Instance()->GetMission()->EndPointName);
    fare->SetText(GlobalLocalisation::FormatText("PauseWindow.Fare", {goal, FareNow()}));
}
