#include "play/results/other_game.h"

#include "core/services/date_master.h"
#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/app/app.h"
#include "engine/core/text.h"
#include "engine/net/http.h"
#include "framework/game/game_manager.h"
#include "garage/car_turn.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "services/promotion/promotion.h"

using namespace KRVGameConstants;
using namespace promotion;

namespace
{

Stored<int> Next{"currentpogocount", 0};

void LeadToGarage()
{
    garageSource = "levelend";
    car_turn::Begin(CarTurn::Linked, DefaultCar);
    AnalyticsEvent("tap_screen_button").With("button_name", "garage").With("source", "endscreen_garage_pogo").Send();
    GameManager::LoadSceneWithTransitions(SceneName::GARAGE);
}

}

// One that is missing or broken is passed over.
bool OtherGame::Show(Image& on)
{
    for (int tries = InGameCount; tries > 0; --tries)
    {
        const int index = Next >= 0 && Next < InGameCount ? Next : 0;
        Next = index + 1;
        auto next = InGame.Picture(index);
        if (!next) continue;
        picture = std::move(next);
        link = InGame.Link(index);
        campaign = InGame.Campaign(index);
        on.sprite = picture.get();
        Count("shown");
        return true;
    }
    return false;
}

void OtherGame::Open() const
{
    const bool leadsToGarage = campaign.find("GARAGE_LINK") != std::string::npos;
    if (!leadsToGarage && !net::IsOnline()) return ShowNoInternetPopup();
    Count("play_now");
    leadsToGarage ? LeadToGarage() : app::OpenWebPage(link);
}

void OtherGame::Close() const
{
    KRVAdHelper::ToggleBanner(true);
    if (const auto adverts = KRVAdHelper::Instance()) adverts->RestartInterstitialTimer();
    Count("close");
}

void OtherGame::Count(const char* action) const
{
    const auto date = DateMaster::Instance();
    AnalyticsEvent("promotions")
        .With("campaign", campaign)
        .With("session", std::to_string(SessionCounter))
        .With("days_since_install", std::to_string(date ? date->returnDays() : 1))
        .With("content_name", ChapterPlayed())
        .With("content_type", text::ToLower(EnumName(previousGameMode())))
        .With("level", LastPlayedLevelNo.Get())
        .WithAny("promotion_type", action == std::string_view("close") ? "" : "pogo_endscreen")
        .With("action", action)
        .Send();
}
