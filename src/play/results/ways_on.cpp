#include "play/results/ways_on.h"

#include "core/services/heap_memory_allocation.h"
#include "core/state/device.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/assets.h"
#include "engine/net/http.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"

using namespace KRVGameConstants;

void results::OpenMenu()
{
    scenes::Load(Main_Menu());
    CheckForInterstitial();
}

void results::OpenLevelSelect()
{
    neighbours.OpenMenuTab(chapterMode);
    CheckForInterstitial();
}

void results::OpenFreeGifts(const char* openedOn)
{
    if (!net::IsOnline()) return ShowNoInternetPopup();
    rewardsystemClickedFrom = openedOn;
    scenes::Add("Rewards");
}

void results::OpenMoreGames()
{
    MainMenuState = MENUSTATE::MoreGames_Menu;
    OpenMenu();
}

void results::OpenFeedback(Object& form)
{
    if (!net::IsOnline()) return ShowNoInternetPopup();
    KRVFirebaseEventsManager::LevelEvent("display_feedback").With("open", "tap").Send();
    form.SetActive(true);
}

void results::CheckForInterstitial()
{
    if (const auto adverts = KRVAdHelper::Instance()) adverts->CheckForInterstitial();
}

void results::FreeMemory()
{
    resources::UnloadUnused();
    if (const auto memory = HeapMemoryAllocation::Instance()) memory->GCCollect();
}
