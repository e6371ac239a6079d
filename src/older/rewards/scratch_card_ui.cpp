#include "older/rewards/scratch_card_ui.h"

#include "core/once.h"
#include "core/open_screens.h"
#include "core/state/remote_values.h"
#include "economy/scratch/scratch_cards.h"
#include "engine/core/field_types.h"
#include "engine/ui/box.h"
#include "framework/localisation/global_localisation.h"
#include "levels/show.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVFirebaseEventsManager;

SCENE_FIELDS(PointerOverScript)
SCENE_FIELDS(ScratchCardUI, scratchCardRoot, scratchCardInstance, Brush, CardManager, EraseProgress, ProgressText,
             cardsLeftText, timeLeftText, displayText, scratchAgainButton, watchVideoButton, progressAmount, prizeWon,
             prizeCounter, hasPrizebeenAwarded, startRemainingTimer)
SCENE_NEEDS(ScratchCardUI, scratchCardRoot, ProgressText, cardsLeftText, timeLeftText, displayText, scratchAgainButton)
SCENE_OPERATIONS(ScratchCardUI, CreateScratchCard, WatchVideo)
SCENE_FIELDS(RewardUIManager, scratchTextPanel, scratchWonPanel, FreeScratchWonPanel, DoubleCoinsButton, DoubleBPButton,
             TimerPanel, scratchAgainButton, currencyPurchaseButton, DoubleCoinsButtonText, DoubleBPButtonText,
             rewardCountText, timerText, currencyUnlockText, selectedBG, RewardImage, coinsParticle, blueprintsParticle,
             HandTutorialObject, scratchAudioSource)
SCENE_OPERATIONS(RewardUIManager, AddSelectedRewardObjects, StartAnimation, ShowRewardPanel, PopulateValues,
                 ResetRewardPanel, ManageObjects, WatchVideoToDoubleCoins, WatchVideoToDoubleBlueprints, ScratchAgain,
                 ScratchAgainWithCurrency, Close, ScratchCardEvents, PlayScratchMusic, StopScratchSound)

namespace
{

// The next card, after as long a wait as for a gift. One comes earlier for a video.
KeptWait wait{"older_scratch_isRunning", "older_scratch_start"};
Stored<bool> isVideoWatched{"older_scratch_isVideoWatched", false};
Stored<std::string> prizeDrawn{"older_scratch_prize", ""}; // leaving a card half scratched brings no better one

RewardSystem::Wait TimeLeft()
{
    return wait.Left(std::chrono::hours(static_cast<int>(KRVGameConstants::RewardInterval.Get())));
}

std::string Say(const char* text, const framework::TextParameters& with = {})
{
    return LocalisableText::CreateLocalised(text).FormatValue(with);
}

}

void PointerOverScript::OnPointerEnter(const Pointer&)
{
    auto* place = Owner().GetInParents<PrizeObject>();
    if (!std::exchange(displayed, true) && place) place->PrizeBoxRevealed();
}

// ---- The card

void ScratchCardUI::OnCreate() { ScratchMessage("PrizeReveal").Add(this, &ScratchCardUI::CheckPrizeReveal); }

void ScratchCardUI::OnStart()
{
    isProgressDone = true; // none lies there yet
    ShowCards();
    CreateScratchCard();
}

void ScratchCardUI::CreateScratchCard()
{
    if (!isProgressDone || ScratchCardsAvailable <= 0) return;
    if (scratchCardInstance) scratchCardInstance->Destroy();
    scratchCardInstance = Instantiate(*scratchCardRoot, &Owner());
    CardManager = EraseProgress = scratchCardInstance->Find("Foil")->Get<ScratchCover>();
    if (Brush) CardManager->brush = Brush;
    EraseProgress->progressed.Add(this, &ScratchCardUI::OnEraseProgress);

    const ProbabilityManager prizes;
    const PrizeItem* drawn = prizes.Find(prizeDrawn);
    prize = drawn ? *drawn : prizes.GeneratePrize();
    prizeDrawn = prize.prizeName;
    prizeWon = prize.IsNothing() ? "No Prize" : std::to_string(prize.prizeValue);
    places = LayOut(prizes, *prizes.Find(prize.prizeName), *scratchCardInstance->Find("Places")->Get<Box>(),
                    *scratchCardInstance->Find("Place"));
    prizeCounter = 0;
    isProgressDone = hasPrizebeenAwarded = false;
    displayText->SetText("");
    OnEraseProgress(0);
}

void ScratchCardUI::OnEraseProgress(float progress)
{
    constexpr int Enough = 70;
    progressAmount = static_cast<int>(std::lround(progress * 100));
    ProgressText->SetText(Say("Progress: {0} %", {progressAmount}));
    if (isProgressDone) return;
    scratchAgainButton->interactable = false;
    if (progressAmount >= Enough) Complete();
}

void ScratchCardUI::CheckPrizeReveal(const std::string& name)
{
    if (!isProgressDone && name == prize.prizeName && !prize.IsNothing() && ++prizeCounter == 3) Complete();
}

void ScratchCardUI::Complete()
{
    isProgressDone = true;
    CardManager->Owner().SetActive(false);
    for (const Ref<PrizeObject>& place : places)
        place->glowObject->SetActive(!prize.IsNothing() && place->Shows(prize.prizeName));
    AwardPrize();
    ShowCards();
}

void ScratchCardUI::AwardPrize()
{
    if (std::exchange(hasPrizebeenAwarded, true)) return;
    {
        const preferences::Together award;
        prizeDrawn.Reset();
        ScratchCardsAvailable = ScratchCardsAvailable - !prize.IsFreeCard(); // which brings the next one
        PayOut(prize.Pays());
        if (ScratchCardsAvailable <= 0 && !wait.IsRunning()) wait.Begin();
    }
    displayText->SetText(prize.IsNothing()    ? Say("Better luck next time!")
                         : prize.IsFreeCard() ? GlobalLocalisation::GetTextOrKey("Scratch.FreeCard")
                                              : Say("Congrats you have won {0}", {prizeWon}));
}

void ScratchCardUI::ShowCards() const
{
    cardsLeftText->SetText(ScratchCardsAvailable.Get());
    scratchAgainButton->interactable = isProgressDone && ScratchCardsAvailable > 0;
    if (watchVideoButton) watchVideoButton->interactable = IsVideoOffered();
}

void ScratchCardUI::OnFrame()
{
    startRemainingTimer = ScratchCardsAvailable <= 0;
    timeLeftText->Owner().SetActive(startRemainingTimer);
    if (!startRemainingTimer) return;
    timeLeftText->SetText(dates::WaitText(TimeLeft()));
    if (TimeLeft() > RewardSystem::Wait{}) return;
    const preferences::Together next;
    wait.End();
    isVideoWatched = false;
    ScratchCardsAvailable = 1;
    ShowCards();
}

bool ScratchCardUI::IsVideoOffered() { return ScratchCardsAvailable <= 0 && !isVideoWatched; }

void ScratchCardUI::WatchVideo()
{
    if (!IsVideoOffered()) return;
    KRVAdHelper::AskForRewardedVideo(this, {.placement = RewardedAdPlacements::Reward_Video,
                                            .rewardedAndClosed = [this] { GiveFreeScratchCard(); }});
}

void ScratchCardUI::GiveFreeScratchCard()
{
    {
        const preferences::Together card;
        isVideoWatched = true;
        ScratchCardsAvailable = ScratchCardsAvailable + 1;
    }
    ShowCards();
    CreateScratchCard();
}

// ---- The panel

void RewardUIManager::OnStart()
{
    ResetRewardPanel();
    const auto card = ScratchCardManagerUI::Instance();
    if (!card) return;
    card->awarded.Add(this, [this] { StartRoutine(StartAnimation()); });
    card->rewardsPanel->doubled.Add(this, &RewardUIManager::ShowDoubled);
}

void RewardUIManager::ResetRewardPanel()
{
    Show(scratchTextPanel, true);
    for (const auto* panel : {&scratchWonPanel, &FreeScratchWonPanel}) Show(*panel, false);
    for (const auto* effect : {&coinsParticle, &blueprintsParticle})
        if (*effect) (*effect)->Owner().SetActive(false);
    if (currencyUnlockText) currencyUnlockText->SetText(scratch_cards::Price().count);
    Show(HandTutorialObject, !WasOnce("scratch_tutorial"));
    PlayScratchMusic();
}

Routine RewardUIManager::StartAnimation()
{
    for (const Ref<PrizeObject>& place : std::vector(selectedRewardList))
    {
        if (!place) continue;
        if (auto* background = place->Get<Image>(); background && selectedBG) background->sprite = selectedBG;
        place->glowObject->SetActive(true);
        co_await RealSeconds(0.4f);
    }
    ShowRewardPanel();
    selectedRewardList.clear();
}

void RewardUIManager::ShowRewardPanel()
{
    PopulateValues();
    const auto card = ScratchCardManagerUI::Instance();
    if (!card) return;
    Show(scratchTextPanel, false);
    Show(FreeScratchWonPanel, card->Prize().IsFreeCard());
    Show(scratchWonPanel, card->Prize().Pays().count > 0);
    ManageObjects();
}

void RewardUIManager::PopulateValues()
{
    const auto card = ScratchCardManagerUI::Instance();
    if (!card) return;
    const Amount prize = card->Prize().Pays();
    rewardName = card->Prize().prizeName;
    prizeValue = prize.count;
    if (rewardCountText) rewardCountText->SetText(prizeValue);
    if (RewardImage && prizeValue > 0)
        RewardImage->sprite = resources::Load<Sprite>(std::string(CurrencyOf(prize.currency)->icon));
    const auto offer = [&](PriceOptions currency, const Ref<Object>& button, const Ref<Text>& text,
                           const Ref<ParticleEmitter>& effect) {
        const bool isWon = prizeValue > 0 && prize.currency == currency;
        Show(button, isWon);
        if (text) text->SetText(2 * prizeValue);
        if (effect) effect->Owner().SetActive(isWon);
    };
    offer(PriceOptions::COINS, DoubleCoinsButton, DoubleCoinsButtonText, coinsParticle);
    offer(PriceOptions::BLUEPRINTS, DoubleBPButton, DoubleBPButtonText, blueprintsParticle);
}

void RewardUIManager::ManageObjects() const
{
    Show(scratchAgainButton, scratch_cards::HasCard());
    Show(currencyPurchaseButton, !scratch_cards::HasCard());
    Show(TimerPanel, !scratch_cards::HasCard());
}

void RewardUIManager::OnFrame()
{
    if (timerText && TimerPanel && TimerPanel->IsActive()) timerText->SetText(dates::WaitText(scratch_cards::Left()));
}

void RewardUIManager::WatchVideoToDoubleCoins() const
{
    if (const auto card = ScratchCardManagerUI::Instance()) card->WatchVideoToDouble();
}

void RewardUIManager::ShowDoubled()
{
    if (rewardCountText) rewardCountText->SetText(2 * prizeValue);
    Show(DoubleCoinsButton, false);
    Show(DoubleBPButton, false);
    ManageObjects();
}

void RewardUIManager::ScratchAgain()
{
    ResetRewardPanel();
    if (const auto card = ScratchCardManagerUI::Instance()) card->ActivateScratchCard();
}

void RewardUIManager::ScratchAgainWithCurrency() const
{
    if (const auto card = ScratchCardManagerUI::Instance()) card->UnlockWithCurrency();
}

void RewardUIManager::Close() const
{
    if (const auto card = ScratchCardManagerUI::Instance()) card->Close();
}

void RewardUIManager::ScratchCardEvents(const std::string& buttonname) const
{
    LevelEvent("display_mini_game")
        .With("button_name", buttonname)
        .With("action", "tap")
        .With("source", OpenScreens::Asking())
        .Send();
}

void RewardUIManager::SetVolume(float volume) const
{
    if (scratchAudioSource) scratchAudioSource->volume = volume;
}
