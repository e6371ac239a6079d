#include "freedrive/pass/wait_notice.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/pass/entry_pass.h"

SCENE_FIELDS(WaitNotice, notice)
SCENE_NEEDS(WaitNotice, notice)

void WaitNotice::Write()
{
    const bool isFreeDrive = KRVGameConstants::chapterMode == ChapterMode::FreeDrive;
    const auto wait = isFreeDrive ? entry_pass::AfterLeaving() : RewardSystem::Wait();
    notice->Owner().SetActive(wait > RewardSystem::Wait());
    const char* key = KRVGameConstants::neighbours.IsMissionActive() ? "PauseWindow.WaitUnpaid" : "PauseWindow.Wait";
    notice->SetText(GlobalLocalisation::FormatText(key, {dates::WaitText(wait)}).value_or(""));
}
