// The pictures that lead from the level-end screen to other games. They were fetched with the values from outside.

#include "core/services/date_master.h"
#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/app/app.h"
#include "engine/core/text.h"
#include "engine/net/http.h"
#include "framework/game/game_manager.h"
#include "garage/car_turn.h"
#include "play/results/game_over_panel.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "services/promotion/promotion.h"

using namespace KRVGameConstants;
using namespace promotion;
using KRVFirebaseEventsManager::LevelEvent;

namespace
{

const Stored<bool> ShownLastTime{"pogoShown", false};
const Stored<int> Next{"currentpogocount", 0};
}

bool GameOverPanel::ShowPoGo()
{
    const bool isDue = !ShownLastTime && CurrentLevelNumber() >= PogoStartLevel;
    pogoPicture = isDue ? NextPicture() : nullptr;
    ShownLastTime = pogoPicture != nullptr;
    if (!pogoPicture) return false;
    pogoRawImage->sprite = pogoPicture.get();
    CountPromotion("shown");
    LeftPanelAnalyticEvents("shown");
    return true;
}

// One that is missing or broken is passed over.
std::unique_ptr<Sprite> GameOverPanel::NextPicture()
{
    for (int tries = InGameCount; tries > 0; --tries)
    {
        const int index = Next >= 0 && Next < InGameCount ? Next : 0;
        Next = index + 1;
        auto picture = InGame.Picture(index);
        if (!picture) continue;
        pogoClickURL = InGame.Link(index);
        pogoType = InGame.Campaign(index);
        return picture;
    }
    return nullptr;
}

void GameOverPanel::Pogo()
{
    const bool leadsToGarage = pogoType.find("GARAGE_LINK") != std::string::npos;
    if (!leadsToGarage && !net::IsOnline()) return ShowNoInternetPopup();
    CountPromotion("play_now");
    LeftPanelAnalyticEvents("tap");
    leadsToGarage ? ShowGarageDeepLink() : app::OpenWebPage(pogoClickURL);
}

void GameOverPanel::ShowGarageDeepLink() const
{
    garageSource = "levelend";
    car_turn::Begin(CarTurn::Linked, DefaultCar);
    comingFromGarageDeepLink = true;
    AnalyticsEvent("tap_screen_button").With("button_name", "garage").With("source", "endscreen_garage_pogo").Send();
    GameManager::LoadSceneWithTransitions(SceneName::GARAGE);
}

void GameOverPanel::PogoClose()
{
    KRVAdHelper::ToggleBanner(true);
    if (const auto adverts = KRVAdHelper::Instance()) adverts->RestartInterstitialTimer();
    CountPromotion("close");
}

void GameOverPanel::CountPromotion(const char* action) const
{
    const auto date = DateMaster::Instance();
    AnalyticsEvent("promotions")
        .With("campaign", pogoType)
        .With("session", std::to_string(SessionCounter))
        .With("days_since_install", std::to_string(date ? date->returnDays() : 1))
        .With("content_name", ChapterPlayed())
        .With("content_type", text::ToLower(EnumName(previousGameMode())))
        .With("level", LastPlayedLevelNo.Get())
        .With("promotion_type", "pogo_endscreen")
        .With("action", action)
        .Send();
}

void GameOverPanel::LeftPanelAnalyticEvents(const char* action) const
{
    LevelEvent("display_end_screen_left_panel")
        .With("type", "pogo")
        .WithAny("campaign_id", pogoType)
        .With("action", action)
        .Send();
}
