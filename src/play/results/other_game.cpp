#include "play/results/other_game.h"

#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/run.h"
#include "engine/app/app.h"
#include "engine/net/http.h"
#include "framework/game/game_manager.h"
#include "garage/car_turn.h"
#include "services/ad_helper.h"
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
        shown(*this);
        return true;
    }
    return false;
}

void OtherGame::Open() const
{
    tapped(*this);
    if (LeadsToGarage()) return LeadToGarage();
    net::IsOnline() ? app::OpenWebPage(link) : ShowNoInternetPopup();
}

void OtherGame::Close() const
{
    KRVAdHelper::ToggleBanner(true);
    if (const auto adverts = KRVAdHelper::Instance()) adverts->RestartInterstitialTimer();
    closed(*this);
}
