#include "play/results/ways_on.h"

#include "core/services/heap_memory_allocation.h"
#include "core/state/device.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/assets.h"
#include "engine/net/http.h"
#include "services/ad_helper.h"

using namespace KRVGameConstants;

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

void results::CheckForInterstitial()
{
    if (const auto adverts = KRVAdHelper::Instance()) adverts->CheckForInterstitial();
}

void results::FreeMemory()
{
    resources::UnloadUnused();
    if (const auto memory = HeapMemoryAllocation::Instance()) memory->GCCollect();
}
