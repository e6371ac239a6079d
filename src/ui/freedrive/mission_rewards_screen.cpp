#include "ui/freedrive/mission_rewards_screen.h"

#include "core/services/event_manager.h"
#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "framework/item_display/rolling_number.h"
#include "freedrive/rides/free_drive_game_manager.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "play/level/game_play_manager.h"
#include "play/results/ways_on.h"
#include "rules/zones/judge.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/notice.h"

using namespace KRVGameConstants;

SCENE_FIELDS(MissionRewardsScreen, thisPanel, titleText, infoText, hitText, hitCostText, hitCost, onRoadText,
             totalFaretext, damageCoinsText, totalEarningstext, doubleCoinsButtontext, title1, title2, title3, title4,
             repaired, info, doubleCoinsPanel, nextPickupPoint)
SCENE_NEEDS(MissionRewardsScreen, thisPanel, titleText, infoText, hitText, totalFaretext, damageCoinsText,
            totalEarningstext, doubleCoinsButtontext, doubleCoinsPanel)
SCENE_OPERATIONS(MissionRewardsScreen, NextMission, Continue, OpenHome, WatchVideoToDoubleCoins, NextPickupPointDebug)

void MissionRewardsScreen::OnStart()
{
    if (nextPickupPoint) nextPickupPoint->SetActive(app::IsDevelopmentEditor());
}

// There somebody asks at once, which the bill would cover.
void MissionRewardsScreen::NextPickupPointDebug()
{
    Continue();
    FreeDriveGameManager::Instance()->MoveToNextPickupPoint();
}

const LocalisableText& MissionRewardsScreen::Title(int hits) const
{
    if (MissionManager::Instance()->GetMission()->WasLost()) return repaired;
    return hits <= 0 ? title4 : hits == 1 ? title3 : hits == 2 ? title2 : title1;
}

void MissionRewardsScreen::Show()
{
    const int hits = MissionVariables::damageCount, fare = MissionVariables::ActualFareAmount;
    titleText->SetText(Notice::InCapitals(info).message);
    infoText->SetText(GlobalLocalisation::FormatText("Ride.Smooth", {Title(hits).GetValue()}));
    hitText->SetText(fmt::format("x{}", hits));
    const bool isAllLost = hits * MissionVariables::DeductAmount > fare; // and the price of each would be wrong
    const bool isRepaired = MissionManager::Instance()->GetMission()->WasLost();
    const std::string each = std::to_string(MissionVariables::DeductAmount);
    if (hitCostText)
        hitCostText->SetText(isRepaired  ? GlobalLocalisation::GetTextOrKey("Ride.NewBumps")
                             : isAllLost ? GlobalLocalisation::GetTextOrKey("Garage.Bumps")
                                         : hitCost.FormatValue({each}));
    totalFaretext->SetText(fare);
    damageCoinsText->SetText(fare > rewardCoins ? fmt::format("-{}", fare - rewardCoins) : "<color=slate>0</color>");
    doubleCoinsButtontext->SetText(2 * rewardCoins);
    doubleCoinsPanel->SetActive(rewardCoins > 0);
    if (onRoadText)
    {
        onRoadText->Owner().SetActive(earnedOnRoad > 0);
        const int coins = std::exchange(earnedOnRoad, 0);
        onRoadText->SetText(GlobalLocalisation::FormatText("Ride.OnRoad", {coins}));
    }
    thisPanel->SetActive(true);
    if (const auto hud = DrivingHud::Instance()) hud->HideNotices(); // half of them would look out from behind it
    RollingNumber::Write(*totalEarningstext, rewardCoins);
    if (const auto map = MinimapUIHandler::Instance()) map->HideMap();
    shown();
}

void MissionRewardsScreen::Hide()
{
    thisPanel->SetActive(false);
    if (const auto map = MinimapUIHandler::Instance()) map->ShowMap(0);
    OpenWorldVariables::isMissionActive = false;
}

// ---- On

void MissionRewardsScreen::NextMission()
{
    Continue();
    const auto spot = FreeDrivePointManager::Instance()->StartNextMission();
    if (!spot) return;
    const std::string here = GlobalLocalisation::GetTextOrKey(
        MissionPointMapping::GetPointLocalisationRef(spot->ParkingPoint.PointName, spot->ParkingPoint.PointIndex));
    judge::Instruct(Mood::Happy, Notice::Plain(GlobalLocalisation::FormatText("Ride.Moved", {here})));
}

void MissionRewardsScreen::Continue()
{
    GameEvent::NextGame();
    Hide();
    results::CheckForInterstitial();
}

void MissionRewardsScreen::OpenHome() { GamePlayManager::Instance()->EndFreeDrive(); }

// ---- Twice the fare

void MissionRewardsScreen::WatchVideoToDoubleCoins()
{
    wantsVideo();
    KRVAdHelper::AskForRewardedVideo(this, {.placement = RewardedAdPlacements::Passenger_Double_reward,
                                            .rewardedAndClosed = [this] { GiveDoubleCoins(); }});
}

void MissionRewardsScreen::GiveDoubleCoins()
{
    PayOut({PriceOptions::COINS, rewardCoins});
    RollingNumber::Write(*totalEarningstext, 2 * rewardCoins);
    doubleCoinsPanel->SetActive(false);
    doubled();
}
