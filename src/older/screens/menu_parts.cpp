#include "older/screens/menu_parts.h"

#include "core/state/remote_values.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "levels/show.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(CheckCoinsAvailability, objs)
SCENE_FIELDS(ChallengeButtonHandler)
SCENE_OPERATIONS(ChallengeButtonHandler, ActivateChallengeLevelPopup)
SCENE_FIELDS(FeedbackScript)

void CheckCoinsAvailability::OnEnable()
{
    if (ScoreManager::GetCoinBalance() >= KRVGameConstants::CoinsToPlayOpenWord) return;
    for (const auto& each : objs) Show(each, false);
}

void FeedbackScript::Hide() { Owner().SetActive(false); }
void FeedbackScript::Count(const char* button) const
{
    AnalyticsEvent("display_feedback").With(button, "tap").SendWithNext();
}
