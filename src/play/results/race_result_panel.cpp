#include "play/results/race_result_panel.h"

#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/currency.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "framework/localisation/localise_components.h"
#include "garage/car_turn.h"
#include "garage/catalogue/packaged_car.h"
#include "levels/level_data_manager.h"
#include "play/results/coin_multiplier.h"
#include "play/results/ways_on.h"
#include "races/ai_player.h"
#include "races/multiplayer_ai_color_switch.h"
#include "races/race_mode.h"
#include "races/race_outcome.h"
#include "rules/zones/judge.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;

SCENE_FIELDS(RaceResultPanel, PlayerCarSpawnPoint, AICarSpawnPoint, PlayerFlag, AIFlag, PlayerScoreFill, AIScoreFill,
             winnerColor, color, PlayerScorePanel, AIScorePanel, CharacterImage, teamoneHappy, teamtwoHappy, teamonesad,
             teamtwosad, winlosePanel, crashPanel, CaptionText, LoseTextMessage, WhyText, playerParts, opponentParts,
             PedestrianLoseMessage, AccidentLoseMessage, DamageCarMessage, CoinsMultiplierPanel, CoinsWonPanel, two_X,
             three_X, watch_vide_button, earnedCoinsText, MultiplyCoinsText, carTestPanel, retryButton, skipButton,
             NextButton)
SCENE_NEEDS(RaceResultPanel, PlayerCarSpawnPoint, AICarSpawnPoint, PlayerFlag, AIFlag, PlayerScoreFill, AIScoreFill,
            PlayerScorePanel, AIScorePanel, CharacterImage, winlosePanel, crashPanel, CaptionText, LoseTextMessage,
            playerParts, opponentParts, CoinsMultiplierPanel, CoinsWonPanel, two_X, three_X, watch_vide_button,
            earnedCoinsText, MultiplyCoinsText, carTestPanel, retryButton, skipButton, NextButton)
SCENE_OPERATIONS(RaceResultPanel, SetPlayerScoreFill, SetAiScoreFill, WatchVideoToMultiplyCoin, RestartLevel,
                 RestartInOfferedCar, NextToRaceEnd, SkipButton, OpenLevelSelect)

namespace
{
// Of the points that fill a bar, or of the winner's where those are more: the winner's bar is always the longer one.
int PercentOfBar(int points)
{
    const int full =
        std::max({ScoreTarget, ScoreManager::GetPlayerPointsBalance(), ScoreManager::GetAIPointsBalance()});
    return ScorePercent(points, full);
}

void Fill(Image& bar, int points)
{
    auto* animation = bar.Get<ImageFillAnimate>();
    if (!animation) return;
    animation->TargetValue = static_cast<float>(PercentOfBar(points)) / 100;
    animation->StartCoolDown();
}

// What the score is made of. Broken rules have been taken from those that were kept, and may outweigh them.
std::string PartsOf(int points, int carPoints, bool isFirst)
{
    const int car = PercentOfBar(carPoints), first = isFirst ? PercentOfBar(1) : 0;
    const int rules = PercentOfBar(points) - car - first;
    return GlobalLocalisation::FormatText(isFirst ? "Race.Parts.First" : "Race.Parts", {rules, car, first});
}
}

void RaceResultPanel::OnCreate()
{
    Newest::OnCreate();
    OpenScreens::Add(GameScreen::RaceResult, *this);
    results::FreeMemory();
    PlayerCarSpawnPoint->InstantiateVehiclePrefab(AtHand(CurrentCar).id, {});
    AICarSpawnPoint->InstantiateVehiclePrefab(OpponentCar(), &MultiplayerAiColorSwitch::DressShown);
    PlayerFlag->sprite = CurrentFlag();
    if (currentAIPlayer) AIFlag->sprite = currentAIPlayer->Flag;
}

void RaceResultPanel::OnStart()
{
    KRVAdHelper::ToggleBanner(true);
    ShowWhoWon();
    for (const auto& panel : {carTestPanel, CoinsWonPanel, CoinsMultiplierPanel}) panel->SetActive(false);
    if (driveResult.Level_win_lose) OfferCoins();
    opened(*this);
    car_turn::End(CarTurn::Tried);
    carTestPanel->SetActive(!driveResult.Level_win_lose);
}

bool RaceResultPanel::IsCrash() const
{
    return driveResult.gameOverByPedestrian || driveResult.gameOverByTrains || driveResult.gameOverByDamage;
}

const LocalisableText& RaceResultPanel::CrashMessage() const
{
    return driveResult.gameOverByPedestrian ? PedestrianLoseMessage
           : driveResult.gameOverByTrains   ? AccidentLoseMessage
                                            : DamageCarMessage;
}

void RaceResultPanel::ShowWhoWon()
{
    const bool won = driveResult.Level_win_lose, isFirstTeam = SelectedInstructorGroup == 0;
    crashPanel->SetActive(IsCrash());
    winlosePanel->SetActive(!IsCrash());
    for (const auto& panel : {PlayerScorePanel, AIScorePanel}) panel->SetActive(!IsCrash());
    LoseTextMessage->SetText(CrashMessage().GetValue());
    CaptionText->SetText(
        GlobalLocalisation::GetText(won ? "Challenge.youwon.Text" : "Challenge.youlost.Text").value_or(""));
    SayWhy();
    PlayerScoreFill->color = won ? winnerColor : color;
    AIScoreFill->color = won ? color : winnerColor;
    CharacterImage->sprite =
        won ? (isFirstTeam ? teamoneHappy : teamtwoHappy) : (isFirstTeam ? teamonesad : teamtwosad);
    NextButton->SetActive(won);
    for (const auto& button : {retryButton, skipButton}) button->SetActive(!won);
    if (auto* label = retryButton->GetInChildren<LocaliseText>(true); label && currentRaceModeData)
    {
        label->Key = "Race.AgainFree"; // the entry is paid
        label->Localise();
    }
}

void RaceResultPanel::SayWhy()
{
    const bool won = driveResult.Level_win_lose;
    const int mistakes = Player_noOfRulesNotFollowed();
    const char* key = driveResult.isDecidedByTime ? (won ? "Race.Why.Faster" : "Race.Why.Slower")
                      : won                       ? (mistakes > 0 ? "Race.Why.Points" : "Race.Why.Cleaner")
                                                  : "Race.Why.Rules";
    const std::string rival = currentAIPlayer ? currentAIPlayer->Name() : "";
    WhyText->SetText(GlobalLocalisation::FormatText(key, {rival, mistakes}));
    playerParts->SetText(PartsOf(ScoreManager::GetPlayerPointsBalance(), driveResult.playerCarPoints,
                                 driveResult.isDecidedByTime && won));
    opponentParts->SetText(
        PartsOf(ScoreManager::GetAIPointsBalance(), driveResult.AICarPoints, driveResult.isDecidedByTime && !won));
}

void RaceResultPanel::SetPlayerScoreFill() const
{
    if (!IsCrash()) Fill(*PlayerScoreFill, ScoreManager::GetPlayerPointsBalance());
}

void RaceResultPanel::SetAiScoreFill() const { Fill(*AIScoreFill, ScoreManager::GetAIPointsBalance()); }

// ---- More coins

void RaceResultPanel::OfferCoins()
{
    multiplierType = coin_multiplier::NextOffer();
    two_X->SetActive(multiplierType == 2);
    three_X->SetActive(multiplierType == 3);
    earnedCoinsText->SetText(driveResult.MultiPlayerEarnedCoins);
    MultiplyCoinsText->SetText(driveResult.MultiPlayerEarnedCoins * multiplierType);
    CoinsMultiplierPanel->SetActive(true);
}

void RaceResultPanel::WatchVideoToMultiplyCoin()
{
    coin_multiplier::CountOffer(multiplierType, "tap");
    KRVAdHelper::AskForRewardedVideo(
        this, {.placement = RewardedAdPlacements::Reward_Video, .rewardedAndClosed = [this] { GiveMultipledCoins(); }});
}

// The prize itself is in the wallet already.
void RaceResultPanel::GiveMultipledCoins()
{
    const int all = driveResult.MultiPlayerEarnedCoins * multiplierType;
    PayOut({PriceOptions::COINS, all - driveResult.MultiPlayerEarnedCoins});
    drive::EarnedPrize(all);
    watch_vide_button->SetActive(false);
    CoinsWonPanel->SetActive(true);
    earnedCoinsText->SetText(all);

    coin_multiplier::CountWatched(multiplierType, "multiplier_coins", all);
}

// ---- On

void RaceResultPanel::RestartLevel()
{
    levelFromSource = driveResult.Level_win_lose ? "replay_win" : "replay_lose";
    left("restart");
    levels::Restart();
}

void RaceResultPanel::RestartInOfferedCar()
{
    left("car");
    RestartLevel();
}

// A race that the player has paid for has a prize of its own.
void RaceResultPanel::NextToRaceEnd()
{
    left("next");
    scenes::Load(currentRaceModeData ? "RaceEnd" : SceneName::GAMEOVER);
}

void RaceResultPanel::SkipButton()
{
    left("skip");
    levelFromSource = "replay_lose";
    if (currentRaceModeData) return void(scenes::Load("RaceEnd"));
    results::OpenMenu();
}

// Not past a prize.
void RaceResultPanel::OpenLevelSelect()
{
    if (currentRaceModeData && driveResult.Level_win_lose) return void(scenes::Load("RaceEnd"));
    results::OpenLevelSelect();
}
