#include "ui/promotion/feature_upsell_manager.h"

#include "core/state/device.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/runtime.h"
#include "framework/dialogs/dialog_instance.h"
#include "freedrive/pass/entry_pass.h"
#include "garage/blueprints/blueprint_data.h"
#include "levels/level_data_manager.h"
#include "services/firebase_events_manager.h"
#include "ui/freedrive/mission_intro_screen.h"

SCENE_FIELDS(FeatureUpsellManager, popups)
SCENE_OPERATIONS(FeatureUpsellManager, LoadOpenWorld, Close)

using namespace KRVGameConstants;

namespace
{

constexpr struct
{
    const char *name, *source; // for statistics
} Popups[]{{"passenger_system_openworld", "passenger_syatem_promo_popup"},
           {"collection_of_rare_blueprint", "rare_blueprint_promo_popup"}};

// The first session, from the second on, whose menu leads there; 0: none yet. A save from before this was kept has passed it.
Stored<int> openSince{"FeaturePromoOpenSince", 2};
int lastSession = 0; // in which they were thought of: once in each
BEFORE_FIRST_SCENE([] { lastSession = 0; })

}

void FeatureUpsellManager::OnStart()
{
    for (const auto& popup : popups) popup->SetActive(false);
    const int session = SessionCounter;
    if (!IsChapterUnlocked(ChapterMode::FreeDrive)) return void(openSince = 0);
    if (openSince == 0) openSince = std::max(session, 2);
    if (DialogInstance::ShownCount() > 0) return; // one thing at a time: the menu will be shown again
    if (isNewUser || std::exchange(lastSession, session) == session) return;
    const int turn = session - openSince;
    if (turn < 0 || turn >= std::ssize(popups)) return;
    if (const bool isFound[]{MissionIntroScreen::HasEverAsked(), RareBluePrintsCollected > 0}; isFound[turn]) return;
    shown = turn;
    popups[shown]->SetActive(true);
    Count("display", "shown");
}

void FeatureUpsellManager::Count(const char* event, const char* action, const char* button) const
{
    AnalyticsEvent told(fmt::format("{}_feature_promo_popup_{}", event, shown + 1));
    told.With("content_name", ChapterPlayed()).With("action", action).With("popup_name", Popups[shown].name);
    if (button) told.With("button_name", button);
    told.Send();
}

void FeatureUpsellManager::LoadOpenWorld()
{
    if (shown < 0) return;
    Count("tap", "tap", "drive_now");
    popups[shown]->SetActive(false);
    levelFromSource = Popups[shown].source;
    entry_pass::Enter();
    levels::Load(1, ChapterMode::FreeDrive);
}

void FeatureUpsellManager::Close()
{
    if (shown < 0) return;
    Count("tap", "tap", "close");
    popups[shown]->SetActive(false);
}
