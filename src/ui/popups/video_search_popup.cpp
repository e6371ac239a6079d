#include "ui/popups/video_search_popup.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/net/http.h"
#include "services/ad_helper.h"
#include "services/firebase_helper.h"
#include "ui/popups/popup_manager.h"

SCENE_FIELDS(VideoSearchPopup, searchPanel, failedPanel)
SCENE_NEEDS(VideoSearchPopup, searchPanel, failedPanel)
SCENE_OPERATIONS(VideoSearchPopup, Retry)

namespace
{
void Search()
{
    const auto popups = PopupManager::Instance();
    auto* popup = resources::Load<Object>(VideoSearchPopup::ResourcePath);
    if (!popups || !popup) return KRVAdHelper::AdsNotAvailable();
    popups->AddPopup(*popup);
}
[[maybe_unused]] const bool searches = (KRVAdHelper::SearchForVideo = Search, true);

AnalyticsEvent SearchEvent(bool isSearching)
{
    AnalyticsEvent event(isSearching ? "display_searching_ads" : "display_searching_ads_try_again");
    event.With("content_name", KRVGameConstants::ChapterPlayed())
        .With("level", KRVGameConstants::LastPlayedLevelNo.Get())
        .With("type", KRVAdHelper::CurrentPlacementID());
    return event;
}
}

void VideoSearchPopup::OnEnable()
{
    OverlayPopup::OnEnable();
    ViewCount = ViewCount + 1;
    KRVAdHelper::ToggleBanner(false);
    StartRoutine(SearchAd());
}

void VideoSearchPopup::OnDisable()
{
    OverlayPopup::OnDisable();
    KRVAdHelper::ToggleBanner(true);
}

Routine VideoSearchPopup::SearchAd()
{
    searchStart = time::RealNow();
    SetState(SearchState::Searching);
    for (float waited = 0; waited < searchDuration; waited += pingInterval)
    {
        if (net::IsOnline() && KRVAdHelper::IsRewardedVideoAvailable())
        {
            OverlayPopup::Close();
            KRVAdHelper::ShowRewardedVideoAfterSearch();
            co_return;
        }
        co_await RealSeconds(pingInterval);
    }
    SetState(SearchState::NotAvailable);
}

void VideoSearchPopup::SetState(SearchState to)
{
    state = to;
    const bool isSearching = state == SearchState::Searching;
    searchPanel->SetActive(isSearching);
    failedPanel->SetActive(!isSearching);
    SearchEvent(isSearching).With("count", ViewCount.Get()).With("action", "shown").Send();
}

void VideoSearchPopup::TellTap(const char* button) const
{
    const bool isSearching = state == SearchState::Searching;
    AnalyticsEvent event = SearchEvent(isSearching);
    event.With("action", "tap");
    if (isSearching)
        event.With("button_name", button)
            .With("count", ViewCount.Get())
            .With("time", static_cast<int>(time::RealNow() - searchStart));
    else
        event.With("count", ViewCount.Get()).With("button_name", button);
    event.Send();
}

void VideoSearchPopup::Retry()
{
    TellTap("try_again");
    StopRoutines();
    StartRoutine(SearchAd());
}

void VideoSearchPopup::Close()
{
    TellTap(state == SearchState::Searching ? "cancel" : "later");
    OverlayPopup::Close();
    KRVAdHelper::AdsNotAvailable();
}
