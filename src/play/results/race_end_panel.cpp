#include "play/results/race_end_panel.h"

#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "play/kinds/race.h"
#include "play/results/ways_on.h"
#include "races/multiplayer_ai_color_switch.h"
#include "races/race_mode.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"

using namespace KRVGameConstants;

SCENE_FIELDS(RaceEndPanel, OpponentCarSpawner, CoinsEarnedText, CoinBonusText, DoubleCoinCollectButton,
             DoubleCoinCollected, CoinCollectedText, CarPanel, LockedCarPanel, UnlockedCarPanel, WatchButton, CarTitle,
             NoOfVideos, FeedbackPanel, PoGoPanel, pogoRawImage)
SCENE_NEEDS(RaceEndPanel, OpponentCarSpawner, CoinsEarnedText, CoinBonusText, DoubleCoinCollectButton,
            DoubleCoinCollected, CarPanel, LockedCarPanel, UnlockedCarPanel, WatchButton, CarTitle, NoOfVideos,
            FeedbackPanel, PoGoPanel, pogoRawImage)
SCENE_OPERATIONS(RaceEndPanel, WatchAdtoGetMoreCoins, WatchAdToUnlockCar, GoToGarage, VehicleDriveNow, NextRace,
                 OpenLevelSelect, OpenHome, OpenMoreGames, OpenFreeGifts, FeedbackButton, Pogo, PogoClose)

void RaceEndPanel::OnCreate()
{
    Newest::OnCreate();
    DoubleCoinCollected->SetActive(false);
}

void RaceEndPanel::OnStart()
{
    ShowPromotion();
    if (driveResult.Level_win_lose)
        ShowPrize();
    else
    {
        OpponentCarSpawner->InstantiateVehiclePrefab(OpponentCar(), &MultiplayerAiColorSwitch::DressShown);
        SetupLosePanel();
    }
    opened(coinsEarnedAmount);
}

// It comes in place of a page of adverts.
void RaceEndPanel::ShowPromotion()
{
    const bool isDue = PogoFrequency > 0 && GamePlayCounter % PogoFrequency == 0;
    const bool isShown = isDue && otherGame.Show(*pogoRawImage);
    PoGoPanel->SetActive(isShown);
    KRVAdHelper::ToggleBanner(!isShown);
    if (!isShown) results::CheckForInterstitial();
}

// It is in the purse since the race ended. More is offered once: the next race begins with another mode, or with none.
void RaceEndPanel::ShowPrize()
{
    SetCoinsEarnedAmount(Race::CupWon());
    currentRaceModeData = {};
    MultipliedCoinAmout = GetMultipliedCoinsAmount(coinsEarnedAmount);
    CoinBonusText->SetText(fmt::format("+{}", MultipliedCoinAmout));
    DoubleCoinCollectButton->SetActive(MultipliedCoinAmout > 0);
}

void RaceEndPanel::SetCoinsEarnedAmount(int coins)
{
    coinsEarnedAmount = coins;
    drive::EarnedInAll(coins);
    CoinsEarnedText->SetText(coins);
}

void RaceEndPanel::WatchAdtoGetMoreCoins()
{
    KRVAdHelper::AskForRewardedVideo(
        this, {.placement = RewardedAdPlacements::Reward_Video, .rewarded = [this] { GiveMoreCoins(); }});
}

void RaceEndPanel::GiveMoreCoins()
{
    if (!DoubleCoinCollectButton->IsActive()) return;
    PayOut({PriceOptions::COINS, MultipliedCoinAmout});
    SetCoinsEarnedAmount(coinsEarnedAmount + MultipliedCoinAmout);
    prizeMultiplied(MultipliedCoinAmout);
    DoubleCoinCollectButton->SetActive(false);
    DoubleCoinCollected->SetActive(true);
    if (auto* text = DoubleCoinCollected->GetInChildren<Text>(true))
        text->SetText(CoinCollectedText.FormatValue({CurrentCoinMultipler}));
}

// ---- The car that was faster

void RaceEndPanel::SetupLosePanel()
{
    const auto car = CarDynamicData::Find(OpponentCar());
    CarPanel->SetActive(car != nullptr);
    if (!car) return;
    const CarDeal deal(*car);
    CarTitle->SetText(GlobalLocalisation::GetTextOrKey(car->CarName));
    LockedCarPanel->SetActive(!deal.isOwn);
    UnlockedCarPanel->SetActive(deal.isOwn);
    WatchButton->SetActive(deal.offersVideo);
    const int left = VideosToOwn(*car);
    NoOfVideos->SetText(counted::Text(left, "ChapterUnlockPopup.FreeDriveWatchAdText"));
    carShown();
}

void RaceEndPanel::WatchAdToUnlockCar()
{
    constexpr const char* placement = RewardedAdPlacements::Car_Video_Levelend;
    KRVAdHelper::AskForRewardedVideo(this, {.placement = placement, .rewarded = [this] {
                                                if (const auto car = CarDynamicData::Find(OpponentCar()))
                                                    CountVideoToOwn(*car, "levelend", placement);
                                                SetupLosePanel();
                                            }});
}

void RaceEndPanel::GoToGarage()
{
    carTapped();
    garageSource = "race_end";
    car_turn::Begin(CarTurn::Offered, OpponentCar());
    scenes::Load(SceneName::GARAGE);
}

void RaceEndPanel::VehicleDriveNow()
{
    if (MayDrive(OpponentCar())) car_turn::Choose(OpponentCar());
    NextRace();
}

// Back to where the races are.
void RaceEndPanel::NextRace() { results::OpenLevelSelect(); }

void RaceEndPanel::OpenHome()
{
    scenes::Load(Main_Menu());
    results::CheckForInterstitial();
}

void RaceEndPanel::OpenMoreGames() { results::OpenMoreGames(); }
void RaceEndPanel::OpenFreeGifts() { results::OpenFreeGifts("race_end"); }
void RaceEndPanel::FeedbackButton() { results::OpenFeedback(*FeedbackPanel); }
