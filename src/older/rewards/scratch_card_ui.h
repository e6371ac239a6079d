// The scratch card of older versions, the scene "ScratchCard", and what lay on its card and beside it. Its prizes are those of
// today's, and so is what a place of the card is made from.
#pragma once

#include "economy/gifts/kept_wait.h"
#include "engine/render/particle_emitter.h"
#include "engine/ui/button.h"
#include "framework/game/newest.h"
#include "ui/rewards/scratch_card.h"

// A spot on a place of the card. There are several: fingers that pass over four have uncovered it.
class PointerOverScript : public Component
{
    COMPONENT(PointerOverScript)

public:
    bool displayed = false;

private:
    void OnPointerEnter(const Pointer&) override;
};

class ScratchCardUI : public Component
{
    COMPONENT(ScratchCardUI)

public:
    // A template with "Places", the hidden "Place" and "Foil".
    Ref<Object> scratchCardRoot, scratchCardInstance;
    Ref<Texture> Brush;                           // none: the foil's own
    Ref<ScratchCover> CardManager, EraseProgress; // both are that foil
    Ref<Text> ProgressText, cardsLeftText, timeLeftText, displayText;
    Ref<Button> scratchAgainButton, watchVideoButton; // the second may be missing

    static inline Stored<int> ScratchCardsAvailable{"currentPlayingStoryNumber", 1, {.least = 0}};
    static inline bool isProgressDone = false;
    int progressAmount = 0; // percent
    std::string prizeWon;   // what the card says that it is worth
    int prizeCounter = 0;
    bool hasPrizebeenAwarded = false, startRemainingTimer = false;

    void CreateScratchCard(); // where one is left, and the last was scratched
    void WatchVideo();        // for one more, while none is left

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    void GiveFreeScratchCard();
    void OnEraseProgress(float progress);
    void CheckPrizeReveal(const std::string& prize);
    void Complete();
    void AwardPrize();
    void ShowCards() const;
    static bool IsVideoOffered();

    PrizeItem prize;
    std::vector<Ref<PrizeObject>> places;
};

// The older prize panel. Beside today's card, which pays: this one shows what it was, and its buttons do what today's do.
class RewardUIManager : public framework::Newest<RewardUIManager>
{
    COMPONENT(RewardUIManager)

public:
    Ref<Object> scratchTextPanel, scratchWonPanel, FreeScratchWonPanel;
    Ref<Object> DoubleCoinsButton, DoubleBPButton, TimerPanel, scratchAgainButton, currencyPurchaseButton;
    Ref<Text> DoubleCoinsButtonText, DoubleBPButtonText, rewardCountText, timerText, currencyUnlockText;
    Ref<Sprite> selectedBG; // of the places that have won
    Ref<Image> RewardImage;
    Ref<ParticleEmitter> coinsParticle, blueprintsParticle;
    Ref<Object> HandTutorialObject;
    Ref<AudioSource> scratchAudioSource;

    std::string rewardName;
    int prizeValue = 0;
    std::vector<Ref<PrizeObject>> selectedRewardList;

    void AddSelectedRewardObjects(PrizeObject* display) { selectedRewardList.emplace_back(display); }
    Routine StartAnimation();
    void ShowRewardPanel();
    void PopulateValues();
    void ResetRewardPanel();
    void ManageObjects() const;
    void WatchVideoToDoubleCoins() const;
    void WatchVideoToDoubleBlueprints() const { WatchVideoToDoubleCoins(); } // whatever was won comes twice
    void ScratchAgain();
    void ScratchAgainWithCurrency() const;
    void Close() const;
    void ScratchCardEvents(const std::string& buttonname) const;
    void PlayScratchMusic() const { SetVolume(1); }
    void StopScratchSound() const { SetVolume(0); }

private:
    void OnStart() override;
    void OnFrame() override;
    void ShowDoubled();
    void SetVolume(float volume) const;
};
