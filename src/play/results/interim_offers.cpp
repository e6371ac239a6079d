// What the interim screen offers beside the result: more coins, or a race.

#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/score_manager.h"
#include "engine/core/runtime.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/global_localisation.h"
#include "levels/level_data_manager.h"
#include "play/results/coin_multiplier.h"
#include "play/results/interim_screen.h"
#include "races/challenge_data.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;

BEFORE_FIRST_SCENE([] { InterimScreen::MultiplierCounter = 0; })

void InterimScreen::OfferCoins()
{
    Multiplier = MultiplierCounter++ % 2 == 0 ? 3 : 2;
    ShowMultiplier();
    Coin_flipperPanel->SetActive(true);
}

void InterimScreen::OfferTwice()
{
    if (std::exchange(Multiplier, 2) == 2) return;
    ShowMultiplier();
    coin_multiplier::CountOffer(Multiplier, "shown");
}

void InterimScreen::ShowMultiplier() const
{
    two_X->SetActive(Multiplier == 2);
    three_X->SetActive(Multiplier == 3);
    if (Multiplier == 2) twoX_titleImage->sprite = balck_two_X_sprite;
    double_coins_display->SetText(driveResult.ExtraEarnings * Multiplier);
    const int more = driveResult.ExtraEarnings * (Multiplier - 1);
    watch_vide_button->Find("Label")->Get<Text>()->SetText(GlobalLocalisation::FormatText("Result.WatchFor", {more}));
}

void InterimScreen::WatchVideoToMultiplyCoin()
{
    coin_multiplier::CountOffer(Multiplier, "tap");
    KRVAdHelper::AskForRewardedVideo(
        this, {.placement = RewardedAdPlacements::Reward_Video, .rewardedAndClosed = [this] { GiveMultipledCoins(); }});
}

// The level's own coins are in the wallet already.
void InterimScreen::GiveMultipledCoins()
{
    {
        const preferences::Together reward;
        MultiplerCoinAmount = driveResult.ExtraEarnings * Multiplier;
        PayOut({PriceOptions::COINS, MultiplerCoinAmount - driveResult.ExtraEarnings});
        CoinsEarned = CoinsEarned + driveResult.ExtraEarnings; // the total counts the whole of it
    }
    watch_vide_button->SetActive(false);
    CoinsWonPanel->SetActive(true);
    SetCoinsEarnedAmount(MultiplerCoinAmount);

    coin_multiplier::CountWatched(Multiplier, RewardedAdPlacements::Reward_Video, MultiplerCoinAmount);
}

void InterimScreen::InviteToRace(int number)
{
    race = number;
    if (Level* level = LevelOf(ChapterMode::Challenge, race)) level->IsUnlocked = true;
    challengePanel->SetActive(true);
    rewardtext->SetText(ChallengeData::PrizeText(race));
}

void InterimScreen::StartLevel()
{
    nextPressed = true;
    levelFromSource = fmt::format("career_interim_level_{}", LastPlayedLevelNo.Get());
    levels::Load(race, ChapterMode::Challenge);
    raceAccepted(race);
}
