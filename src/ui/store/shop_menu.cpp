#include "ui/store/shop_menu.h"

#include "core/once.h"
#include "core/open_screens.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "engine/ui/layout.h"
#include "services/ad_helper.h"
#include "services/firebase_helper.h"
#include "ui/menu/menu_bottom_toggle.h"
#include "ui/rewards/scratch_card.h"
#include "ui/store/store_offer.h"

SCENE_FIELDS(StoreCategory, storePreference, shelf)
SCENE_NEEDS(StoreCategory, shelf)
SCENE_FIELDS(ShopMenu, ShopControl, storeScrollView)
SCENE_NEEDS(ShopMenu, ShopControl, storeScrollView)
SCENE_OPERATIONS(ShopMenu, SelectTab, CategoryScrollChanged)
SCENE_FIELDS(OpenShop, _storepreference)
SCENE_OPERATIONS(OpenShop, LoadShopState)

using namespace KRVGameConstants;

BEFORE_FIRST_SCENE([] { storepreference = StorePreference::CARPACKS; })

namespace
{

bool IsOverResult() { return OpenScreens::Has(GameScreen::Interim) || OpenScreens::Has(GameScreen::GameOver); }

void OpenStore(StorePreference tab)
{
    storepreference = tab;
    if (const auto store = ShopMenu::Instance())
    {
        if (const auto card = ScratchCardManagerUI::Instance()) card->Close(); // it lies over the shelves
        return store->CategoryButtonPressed(tab);
    }
    if (IsOverResult()) // what else lies over it goes
        for (const Scene* scene : std::vector(scenes::All()))
            if (scene != scenes::Active()) scenes::Unload(scene->name);
    if (const auto tabs = MenuBottomToggle::Instance()) return tabs->Shop_Menu();
    MainMenuState = MENUSTATE::Shop_Menu;
    if (CurrentScene == "Settings")
        scenes::Load(Main_Menu()); // which opens the tab
    else
        scenes::Add(SceneName::SHOP_MENU);
}

bool IsOpen() { return ShopMenu::Instance() != nullptr; }

ANSWERS(OpenStore, OpenStore)
ANSWERS(IsStoreOpen, IsOpen)

}

void ShopMenu::OnCreate()
{
    Newest::OnCreate();
    for (StoreCategory* category : ShopControl->Owner().GetAllInChildren<StoreCategory>(true))
        categories.emplace_back(category);
}

void ShopMenu::OnStart()
{
    if (Once("ftue_open_store"))
    {
        AnalyticsEvent("ftue").With("open_store", "shown").Send();
        AnalyticsEvent("ftue_open_store").With("shown", "shown").Send();
    }
    FillShelves();
    StartRoutine(ShowFirst());
}

void ShopMenu::OnEnable()
{
    if (const auto tabs = MenuBottomToggle::Instance()) tabs->Owner().SetActive(false);
    KRVAdHelper::ToggleBanner(false);
}

void ShopMenu::OnDisable()
{
    if (const auto tabs = MenuBottomToggle::Instance()) tabs->Owner().SetActive(true);
    constexpr std::array<std::string_view, 4> WithBanner{"GameOver", "InterimScreen", "RaceResults", "RaceEnd"};
    KRVAdHelper::ToggleBanner(std::ranges::count(WithBanner, CurrentScene) > 0);
    if (const int tab = ShopControl->Selected(); tab >= 0)
        storepreference = categories[static_cast<size_t>(tab)]->storePreference; // the store opens there the next time
}

// What is free stands on its shelf only where it can be had as the player comes in.
void ShopMenu::FillShelves()
{
    for (const Ref<StoreCategory>& category : categories)
    {
        bool hasOffer = false;
        for (StoreOffer* offer : category->shelf->Owner().GetAllInChildren<StoreOffer>(true))
        {
            const bool isShown = category->storePreference != StorePreference::FREE || offer->IsThere();
            offer->Owner().SetActive(isShown);
            hasOffer |= isShown;
        }
        category->shelf->Owner().SetActive(hasOffer);
        category->Owner().SetActive(hasOffer);
    }
}

// ---- The row, and the tabs above it

Routine ShopMenu::ShowFirst()
{
    int tab = TabOf(storepreference);
    for (int i = 0; tab < 0; ++i)
        if (IsOpen(*categories[static_cast<size_t>(i)])) tab = i;
    co_await EndOfFrame(); // the shelves have found their places
    co_await EndOfFrame();
    ShopControl->SelectSilently(tab);
    SelectTab(tab);
    shown = *target;
    storeScrollView->SetNormalizedPosition({shown, 0});
}

int ShopMenu::TabOf(StorePreference category) const
{
    const auto found = std::ranges::find_if(
        categories, [&](const Ref<StoreCategory>& one) { return one->storePreference == category && IsOpen(*one); });
    return found == categories.end() ? -1 : static_cast<int>(found - categories.begin());
}

// In the middle; of a shelf that is too long for that, its beginning.
float ShopMenu::PositionOf(const Box& shelf) const
{
    const Box &row = *storeScrollView->content, &window = *storeScrollView->Get<Box>();
    const float width = shelf.Size().x, hidden = row.Size().x - window.Size().x;
    const float left = row.FromScreen(shelf.ToScreen(shelf.Area().Center())).x - row.Area().x - width / 2;
    float start = left - (window.Size().x - width) / 2;
    if (width > window.Size().x)
    {
        const auto& layout = *row.Get<HorizontalLayout>();
        start = row.TurnsContent() ? left + width + layout.spacing - window.Size().x : left - layout.spacing;
    }
    return hidden > 0 ? Clamp01(start / hidden) : 0;
}

void ShopMenu::CategoryButtonPressed(StorePreference category)
{
    const int tab = TabOf(category);
    if (tab < 0) return;
    ShopControl->SelectSilently(tab);
    SelectTab(tab);
}

void ShopMenu::SelectTab(int index)
{
    storeScrollView->Stop();
    shown = storeScrollView->NormalizedPosition().x;
    target = PositionOf(*categories[static_cast<size_t>(index)]->shelf);
}

void ShopMenu::OnFrame()
{
    constexpr float Speed = 9; // parts of the way in a second
    if (!target || shown == *target) return;
    shown = Lerp(shown, *target, Speed * time::RealDelta());
    if (std::abs(shown - *target) < 0.001f) shown = *target;
    storeScrollView->SetNormalizedPosition({shown, 0});
}

// The tab follows the row: what it looks at moves from its one end to the other.
void ShopMenu::CategoryScrollChanged()
{
    const float now = storeScrollView->NormalizedPosition().x;
    if (target && std::abs(now - shown) < 0.002f) return;
    target.reset();
    const Box& window = *storeScrollView->Get<Box>();
    const float look = window.Area().x + Clamp01(now) * window.Size().x;
    const auto distance = [&](const Ref<StoreCategory>& category) {
        const Box& shelf = *category->shelf;
        const float middle = window.FromScreen(shelf.ToScreen(shelf.Area().Center())).x;
        return IsOpen(*category) ? std::max(0.0f, std::abs(middle - look) - shelf.Size().x / 2) : 1e9f;
    };
    ShopControl->SelectSilently(
        static_cast<int>(std::ranges::min_element(categories, {}, distance) - categories.begin()));
}

// ---- The way in

void OpenShop::LoadShopState() const { OpenStore(_storepreference); }
