// Whether the player likes the game: asked once a day in the first week, after a win, until there is an answer.

#include "core/services/date_master.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "engine/app/app.h"
#include "engine/net/http.h"
#include "play/results/interim_screen.h"
#include "services/ad_helper.h"

using namespace KRVGameConstants;

bool InterimScreen::IsTimeToAsk(int day) const
{
    constexpr int LastDay = 7, WinsOnFirstDay = 3, WinsLater = 1;
    return day <= LastDay && GetRateUs_StarCountForDay(day) >= (day == 1 ? WinsOnFirstDay : WinsLater) &&
           !GetRateUs_PopUpShownStatusForDay(day) && !RateUsDone;
}

void InterimScreen::ShowingRateUsPopup()
{
    const auto date = DateMaster::Instance();
    if (RateUsLink().empty() || !net::IsOnline() || !date || !IsTimeToAsk(date->returnDays())) return;
    rateUsPanel->SetActive(true);
    AndroidRateUsShownCount = AndroidRateUsShownCount + 1;
    SetRateUs_PopUpShownStatusForDay(date->returnDays(), true);
    StartRoutine(HideBannerSoon());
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

void InterimScreen::RateUsPopupLater()
{
    ratingAnswered("later");
    rateUsPanel->SetActive(false);
}

void InterimScreen::RateUsPopupclose()
{
    ratingAnswered("close");
    rateUsPanel->SetActive(false);
}

void InterimScreen::RateGame()
{
    ratingAnswered("rate_now");
    rateUsPanel->SetActive(false);
    if (net::IsOnline())
    {
        RateUsDone = true;
        app::OpenWebPage(RateUsLink());
        return;
    }
    ShowNoInternetPopup();
}

void InterimScreen::FeedbackButton()
{
    if (!net::IsOnline()) return ShowNoInternetPopup();
    RateUsDone = true;
    ratingAnswered("feedback");
    FeedbackPanel->SetActive(true);
    rateUsPanel->SetActive(false);
}
