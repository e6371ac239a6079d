// Whether the player likes the game: asked once a day in the first week, after a win, until there is an answer.

#include "core/services/date_master.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "engine/app/app.h"
#include "engine/net/http.h"
#include "play/results/interim_screen.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"

using namespace KRVGameConstants;
using KRVFirebaseEventsManager::LevelEvent;

bool InterimScreen::IsTimeToAsk(int day) const
{
    constexpr int LastDay = 7, WinsOnFirstDay = 3, WinsLater = 1;
    return day <= LastDay && GetRateUs_StarCountForDay(day) >= (day == 1 ? WinsOnFirstDay : WinsLater) &&
           !GetRateUs_PopUpShownStatusForDay(day) && !RateUsDone;
}

bool InterimScreen::ShowingRateUsPopup()
{
    const auto date = DateMaster::Instance();
    if (RateUsLink().empty() || !net::IsOnline() || !date || !IsTimeToAsk(date->returnDays())) return false;
    rateUsPanel->SetActive(true);
    AndroidRateUsShownCount = AndroidRateUsShownCount + 1;
    SetRateUs_PopUpShownStatusForDay(date->returnDays(), true);
    StartRoutine(HideBannerSoon());
    return true;
}

bool InterimScreen::ShouldShowRateUsPopup()
{
    constexpr int Wins = 3;
    RateUsGameWinCounter = (RateUsGameWinCounter + 1) % Wins;
    return RateUsGameWinCounter == 0;
}

Routine InterimScreen::HideBannerSoon()
{
    co_await Seconds(0.5f);
    KRVAdHelper::ToggleBanner(false);
}

// Without a button: that it was shown.
void InterimScreen::CountRating(const char* button) const
{
    AnalyticsEvent event = LevelEvent(button ? "tap_custom_rateus_popup" : "display_custom_rateus_popup");
    if (button) event.With("button_name", button);
    event.With("source", "auto_interim")
        .With("count", AndroidRateUsShownCount.Get())
        .With("action", button ? "tap" : "shown")
        .Send();
}

void InterimScreen::RateUsPopupLater()
{
    CountRating("later");
    rateUsPanel->SetActive(false);
}

void InterimScreen::RateUsPopupclose()
{
    CountRating("close");
    rateUsPanel->SetActive(false);
}

void InterimScreen::RateGame()
{
    CountRating("rate_now");
    rateUsPanel->SetActive(false);
    if (net::IsOnline())
    {
        RateUsDone = true;
        app::OpenWebPage(RateUsLink());
        return;
    }
    LevelEvent("display_no_internet").With("source", "rateus_popup").Send();
    ShowNoInternetPopup();
}

void InterimScreen::FeedbackButton()
{
    if (!net::IsOnline()) return ShowNoInternetPopup();
    RateUsDone = true;
    LevelEvent("display_rateus").With("action", "feedback").Send();
    AnalyticsEvent("display_feedback").With("open", "tap").Send();
    FeedbackPanel->SetActive(true);
    rateUsPanel->SetActive(false);
}
