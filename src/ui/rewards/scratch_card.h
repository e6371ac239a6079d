// The scratch card: fingers rub the foil off, and three of a kind win. What the card holds is paid as soon as it can be seen.
//
// UI/Rewards/ScratchCard is the whole screen; it lies hidden over each scene that offers a card.
#pragma once

#include "economy/scratch/probability_manager.h"
#include "engine/audio/audio.h"
#include "engine/ui/scratch_cover.h"
#include "framework/game/newest.h"
#include "ui/rewards/prize_reveal.h"

// One of the places below the foil.
class PrizeObject : public Component
{
    COMPONENT(PrizeObject)

public:
    Ref<Image> displayImage;
    Ref<Text> valueText;
    Ref<Object> glowObject; // once it has won

    void Show(const PrizeItem& prize);
    bool Shows(const std::string& prize) const { return name == prize; }
    // Both tell the message "PrizeReveal" once it can be seen: as the foil goes, and as fingers pass over four spots on it.
    void Look(const ScratchCover& foil);
    void PrizeBoxRevealed();

private:
    void Reveal();

    std::string name;
    int counter = 0; // spots
    bool isRevealed = false;
};

// Fills the places of a new card, which are made from the one that is hidden.
std::vector<Ref<PrizeObject>> LayOut(const ProbabilityManager& prizes, const PrizeItem& won, Box& places,
                                     const Object& place);

class ScratchCardManagerUI : public Newest<ScratchCardManagerUI>
{
    COMPONENT(ScratchCardManagerUI)

public:
    Ref<Object> ScratchCardSetup; // the screen
    Ref<Text> title;
    Ref<Object> card;
    Ref<Box> places;             // on the card
    Ref<Object> scratchCardRoot; // a place as it is made; hidden
    Ref<ScratchCover> foil;
    Ref<Object> hand; // shows what to do, until it was done once
    Ref<AudioSource> scratchAudioSource, foundSound;
    Ref<Object> TimeRemainingPanel; // while there is no card
    Ref<Text> TimerText, keysText;  // how long that takes, and what one costs
    Ref<PrizeReveal> rewardsPanel;

    void ActivateScratchCard();
    void OnEraseProgress(float progress);
    void UnlockWithCurrency();
    void WatchVideoToDouble();
    void Next(); // another card, or the wait for it
    void Close();

    const PrizeItem& Prize() const { return prizeWon; }
    Event<> awarded; // the prize is paid, and can be seen

    static inline Event<bool> opened; // whether there is a card
    static inline Event<> buying;     // also with too few keys
    static inline Event<> closed;
    static inline Event<const PrizeItem&, bool> won;         // also with a card that was bought
    static inline Event<int, const std::string&> cardBought; // for so many keys, and their origin

private:
    void OnCreate() override;
    void OnFrame() override;

    void CreateScratchCard();
    void CheckPrizeReveal(const std::string& prize);
    void AwardPrize();
    Routine Celebrate();

    PrizeItem prizeWon;
    std::vector<Ref<PrizeObject>> PrizeDisplays;
    int prizeCounter = 0;       // places that show what was won, and can be seen
    bool isProgressDone = true; // the card is paid
    bool isBought = false;
};
