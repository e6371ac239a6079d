#include "ui/rewards/scratch_card.h"

#include "core/once.h"
#include "core/open_screens.h"
#include "economy/not_enough.h"
#include "economy/scratch/scratch_cards.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/layout.h"
#include "framework/localisation/global_localisation.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"

SCENE_FIELDS(PrizeObject, displayImage, valueText, glowObject)
SCENE_NEEDS(PrizeObject, displayImage, valueText, glowObject)
SCENE_FIELDS(ScratchCardManagerUI, ScratchCardSetup, title, card, places, scratchCardRoot, foil, hand,
             scratchAudioSource, foundSound, TimeRemainingPanel, TimerText, keysText, rewardsPanel, awarded)
SCENE_NEEDS(ScratchCardManagerUI, ScratchCardSetup, title, card, places, scratchCardRoot, foil, hand,
            scratchAudioSource, foundSound, TimeRemainingPanel, TimerText, keysText, rewardsPanel)
SCENE_OPERATIONS(ScratchCardManagerUI, ActivateScratchCard, OnEraseProgress, UnlockWithCurrency, WatchVideoToDouble,
                 Next, Close)

namespace
{

constexpr const char* Tutorial = "scratch_tutorial";
constexpr int Columns = 4;

}

// ---- A place

namespace
{
Sprite* PictureOf(const PrizeItem& prize)
{
    constexpr std::array Heaps{"Coins1", "Coins2", "Coins3", "Coins4"}; // drawings of their own
    const std::string folder = "UI/Pictures/Gifts/";
    if (std::ranges::count(Heaps, prize.prizeName)) return resources::Load<Sprite>(folder + prize.prizeName);
    const Amount amount = prize.Pays();
    return resources::Load<Sprite>(amount.count > 0 ? std::string(CurrencyOf(amount.currency)->icon)
                                                    : folder + "TicketBox");
}
}

void PrizeObject::Show(const PrizeItem& prize)
{
    name = prize.prizeName;
    isRevealed = false;
    counter = 0;
    displayImage->Owner().SetActive(prize.hasPicture);
    displayImage->sprite = PictureOf(prize);
    valueText->SetText(name == "Void" ? std::to_string(100 * random::Int(1, 98)) : prize.label);
}

void PrizeObject::Look(const ScratchCover& foil)
{
    constexpr float Seen = 0.6f;
    const Component* drawn = displayImage->Owner().IsActive() ? displayImage.Get() : static_cast<Component*>(valueText);
    if (!isRevealed && foil.ProgressAbove(*drawn->Get<Box>()) >= Seen) Reveal();
}

void PrizeObject::PrizeBoxRevealed()
{
    if (++counter == 4) Reveal();
}

void PrizeObject::Reveal()
{
    if (!std::exchange(isRevealed, true)) ScratchMessage("PrizeReveal")(name);
}

std::vector<Ref<PrizeObject>> LayOut(const ProbabilityManager& prizes, const PrizeItem& won, Box& places,
                                     const Object& place)
{
    std::vector<Ref<PrizeObject>> shown;
    for (const PrizeItem* prize : prizes.GenerateFill(won))
    {
        Object& made = Instantiate(place, &places.Owner());
        made.SetActive(true);
        shown.emplace_back(made.Get<PrizeObject>())->Show(*prize);
    }
    const auto rows = (shown.size() + Columns - 1) / Columns;
    auto& grid = *places.Get<GridLayout>();
    grid.cellSize.y = (places.Size().y + grid.spacing.y) / static_cast<float>(rows) - grid.spacing.y;
    return shown;
}

// ---- The card

void ScratchCardManagerUI::OnCreate()
{
    Newest::OnCreate();
    if (const auto clock = RewardSystem::Instance()) clock->StartUpdateTimer();
    ScratchMessage("PrizeReveal").Add(this, &ScratchCardManagerUI::CheckPrizeReveal);
}

void ScratchCardManagerUI::ActivateScratchCard()
{
    isBought = false;
    ScratchCardSetup->SetActive(true);
    OpenScreens::Add(GameScreen::ScratchCard, *this);
    KRVAdHelper::ToggleBanner(false);
    opened(scratch_cards::HasCard());
    Next();
}

void ScratchCardManagerUI::Next()
{
    const bool hasCard = scratch_cards::HasCard();
    card->SetActive(hasCard);
    TimeRemainingPanel->SetActive(!hasCard);
    keysText->SetText(GlobalLocalisation::FormatText("Scratch.Buy", {scratch_cards::Price().count}));
    title->SetText(GlobalLocalisation::GetTextOrKey(hasCard ? "Scratch.Title" : "Scratch.NoCard"));
    const bool isBegun = !isProgressDone && prizeWon.prizeName == scratch_cards::prizeDrawn.Get();
    if (hasCard && !isBegun) CreateScratchCard(); // a half scratched one lies as it was left
}

void ScratchCardManagerUI::CreateScratchCard()
{
    const ProbabilityManager probabilityManager;
    const PrizeItem* drawn = probabilityManager.Find(scratch_cards::prizeDrawn);
    prizeWon = drawn ? *drawn : probabilityManager.GeneratePrize();
    scratch_cards::prizeDrawn = prizeWon.prizeName;

    for (const Ref<PrizeObject>& place : PrizeDisplays)
    {
        place->Owner().SetActive(false); // else it takes the new ones' room for a picture
        Destroy(&place->Owner());
    }
    PrizeDisplays = LayOut(probabilityManager, *probabilityManager.Find(prizeWon.prizeName), *places, *scratchCardRoot);
    foil->Owner().SetActive(true);
    foil->Restore();
    hand->SetActive(!WasOnce(Tutorial));
    prizeCounter = 0;
    isProgressDone = false;
}

void ScratchCardManagerUI::OnEraseProgress(float progress)
{
    constexpr float AllButRests = 0.895f;
    if (isProgressDone) return;
    if (Once(Tutorial)) hand->SetActive(false);
    if (!scratchAudioSource->IsPlaying()) scratchAudioSource->Play();
    for (const Ref<PrizeObject>& place : PrizeDisplays) place->Look(*foil);
    if (progress >= AllButRests) AwardPrize();
}

void ScratchCardManagerUI::CheckPrizeReveal(const std::string& prize)
{
    if (prize == prizeWon.prizeName && ++prizeCounter == 3 && !prizeWon.IsNothing()) AwardPrize();
}

void ScratchCardManagerUI::AwardPrize()
{
    if (std::exchange(isProgressDone, true)) return;
    const Amount prize = prizeWon.Pays();
    {
        using namespace scratch_cards;
        const preferences::Together award;
        UseCard();
        if (prizeWon.IsFreeCard()) ScratchCardsAvailableCount = ScratchCardsAvailableCount + 1;
        PayOut(prize);
    }
    awarded();
    StartRoutine(Celebrate());
    if (!prizeWon.IsNothing()) won(prizeWon, isBought);
}

Routine ScratchCardManagerUI::Celebrate()
{
    const std::string won = prizeWon.prizeName;
    const Amount prize = prizeWon.Pays();
    foil->Owner().SetActive(false);
    if (!prizeWon.IsNothing())
        for (const Ref<PrizeObject>& place : std::vector(PrizeDisplays))
            if (place->Shows(won))
            {
                place->glowObject->SetActive(true);
                foundSound->Play();
                co_await RealSeconds(0.4f);
            }
    // Whoever still scratches would press what comes up below the hand.
    constexpr double Pause = 0.5, Most = 5; // seconds
    const double began = time::RealNow();
    for (double last = began; time::RealNow() < std::min(last + Pause, began + Most); co_await NextFrame())
        if (!input::Touches().empty()) last = time::RealNow();
    if (prize.count > 0)
    {
        rewardsPanel->Show(prize);
        co_return;
    }
    title->SetText(GlobalLocalisation::GetTextOrKey(prizeWon.IsFreeCard() ? "Scratch.FreeCard" : "Scratch.Nothing"));
    co_await RealSeconds(1.8f);
    Next();
}

// ---- What the player may do

void ScratchCardManagerUI::OnFrame()
{
    if (!TimeRemainingPanel->IsActive()) return;
    TimerText->SetText(dates::WaitText(scratch_cards::Left()));
    if (scratch_cards::HasCard()) Next();
}

void ScratchCardManagerUI::UnlockWithCurrency()
{
    isBought = true;
    buying();
    const Amount price = scratch_cards::Price();
    const auto origin = scratch_cards::BuyCard();
    if (!origin)
        return ShowNotEnoughCurrencyPopUp(
            price, {.type = "scratch_card", .itemName = "scratch_card", .itemCategory = "mini_game"});
    rewardsPanel->purse->Update();
    Next();
    cardBought(price.count, *origin);
}

void ScratchCardManagerUI::WatchVideoToDouble()
{
    using namespace RewardedAdPlacements;
    const char* placement = OpenScreens::Has(GameScreen::Interim) ? MiniGame_Double_interim : MiniGame_Double_reward;
    const bool isCoins = prizeWon.Pays().currency == PriceOptions::COINS;
    KRVFirebaseEventsManager::TapScreenButton(isCoins ? "scratch_double_coins_video" : "scratch_double_bp_video",
                                              OpenScreens::Asking());
    rewardsPanel->WatchVideoToDouble({placement, "scratch_card", placement, "minigame", placement, "video"});
}

void ScratchCardManagerUI::Close()
{
    if (!ScratchCardSetup->IsActive()) return;
    StopRoutines(); // the prize is paid
    ScratchCardSetup->SetActive(false);
    OpenScreens::Remove(GameScreen::ScratchCard);
    closed();
    if (OpenScreens::Has(GameScreen::Interim) || OpenScreens::Has(GameScreen::GameOver))
        KRVAdHelper::ToggleBanner(true);
}
