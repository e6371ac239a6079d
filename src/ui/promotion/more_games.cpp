#include "ui/promotion/more_games.h"

#include "core/services/date_master.h"
#include "core/state/device.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/net/http.h"
#include "services/firebase_events_manager.h"
#include "services/promotion/promotion.h"

SCENE_FIELDS(MoreGamesManager, pictures, default_URLS, default_campaigns)
SCENE_OPERATIONS(MoreGamesManager, promoClick)
SCENE_FIELDS(MoreGamesTab)

using namespace KRVGameConstants;
using promotion::MoreGames;

namespace
{
std::string OrDefault(const std::string& fetched, const std::vector<std::string>& defaults, int slot)
{
    return fetched.empty() && slot <= std::ssize(defaults) ? defaults[static_cast<size_t>(slot - 1)] : fetched;
}
}

void MoreGamesManager::OnStart()
{
    AnalyticsEvent("display_promotions")
        .With("campaign_type", "more_games")
        .With("content_name", ChapterPlayed())
        .With("level", CurrentLevelNumber())
        .With("action", "shown")
        .Send();
    for (int i = 0; i < std::ssize(pictures); ++i)
        if (auto picture = MoreGames.Picture(i + 1))
        {
            pictures[i]->sprite = picture.get();
            sprites.push_back(std::move(picture));
        }
}

void MoreGamesManager::promoClick(int slot)
{
    if (!net::IsOnline())
    {
        KRVFirebaseEventsManager::DisplayNoInternetPopupEvent();
        return ShowNoInternetPopup();
    }
    app::OpenWebPage(OrDefault(MoreGames.Link(slot), default_URLS, slot));
    const auto date = DateMaster::Instance();
    AnalyticsEvent("tap_promotions")
        .With("slot", std::to_string(slot))
        .With("session", std::to_string(SessionCounter))
        .With("days_since_install", std::to_string(date ? date->returnDays() : 1))
        .With("content_name", ChapterPlayed())
        .WithAny("campaign_id", OrDefault(MoreGames.Campaign(slot), default_campaigns, slot))
        .With("campaign_type", "more_games")
        .With("action", "tap")
        .With("level", CurrentLevelNumber())
        .Send();
}

void MoreGamesTab::OnStart()
{
    bool isWhole = true;
    for (int i = 1; i <= promotion::MoreGamesCount; ++i) isWhole &= MoreGames.Has(i);
    Owner().SetActive(isWhole);
}
