#include "framework/buttons/game_item_button.h"

#include "engine/animation/animator.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/buttons/ui_helper.h"
#include "framework/items/coin_wallet.h"
#include "framework/preferences/preferences_factory.h"

namespace framework
{

SCENE_FIELDS(GameItemButton, LegacyDisplayMode, SelectionMode, ClickUnlockedSceneToLoad, CoinColorCanUnlock,
             CoinColorCantUnlock, ClickToUnlock, ShowConfirmWindow, ShowUnlockWindow, ShowNotEnoughCoinsWindow,
             ConfirmDialog, UnlockDialog, NotEnoughCoinsDialog)
SCENE_OPERATIONS(GameItemButton, SetupDisplay)

namespace
{
void Show(Object* part, bool shown)
{
    if (part) part->SetActive(shown);
}
}

GameItemButton::GameItemButton()
{
    auto key = [](const char* text) { return LocalisableText::CreateLocalised(text); };
    ConfirmDialog = {key(".Unlock.Title"), key(".Unlock.Confirm.Text1")};
    UnlockDialog = {key(".Unlock.Title"), key(".Unlock.New.Text1"), key(".Unlock.New.Text2")};
    NotEnoughCoinsDialog = {key(".Unlock.Title"), key(".Unlock.NotEnoughCoins")};
}

Object* GameItemButton::Child(std::string_view name) const
{
    return GameObjectHelper::GetChildNamedGameObject(Owner(), name, true);
}

void GameItemButton::OnCreate()
{
    GameItemContextBaseRunnable::OnCreate();
    if (LegacyDisplayMode)
    {
        highlight = Child("Highlight");
        lock = Child("Lock");
        highScore = Child("HighScore");
        valueToUnlock = Child("ValueToUnlock");
        if (Object* sprite = Child("Sprite")) DisplayImage = sprite->Get<Image>();
        if (Object* amount = Child("ValueToUnlockAmount")) valueToUnlockAmount = amount->Get<Text>();
    }
    if (auto* button = Get<Button>()) button->clicked.Add(this, &GameItemButton::OnClick);
}

void GameItemButton::OnStart()
{
    GameItemContextBaseRunnable::OnStart();
    framework::GameItem* item = GameItem();
    if (item && item->IsUnlocked && !item->IsUnlockedAnimationShown) Unlock();
    if (IBaseGameItemManager* manager = GetIBaseGameItemManager())
    {
        manager->Unlocked.Add(this, &GameItemButton::UnlockIfGameItemMatches);
        manager->SelectedChanged.Add(this, &GameItemButton::SetupDisplay); // for the highlight
    }
    if (LegacyDisplayMode) GameManager::SafeAddListener(this, &GameItemButton::OnPlayerCoinsChanged);
}

// ---- what it shows

void GameItemButton::SetupDisplay()
{
    framework::GameItem* item = GameItem();
    if (!LegacyDisplayMode || !item) return;
    const bool isShownUnlocked = item->IsUnlocked && item->IsUnlockedAnimationShown;
    const std::string name = text::ToUpper(item->Name(), GlobalLocalisation::LanguageCode());
    UIHelper::SetTextOnChildGameObject(Owner(), "Name", name, true);
    Show(lock, !isShownUnlocked);
    Show(highScore, item->IsUnlocked);
    if (highScore)
        UIHelper::SetTextOnChildGameObject(*highScore, "HighScoreText", std::to_string(item->HighScore()), true);
    Show(valueToUnlock, !isShownUnlocked && item->UnlockWithCoins);
    ShowPrice(*item);
    if (SelectionMode == SelectionModeType::Select) Show(highlight, item->Manager->BaseSelected() == item);
}

void GameItemButton::ShowPrice(const framework::GameItem& item)
{
    if (!valueToUnlockAmount) return;
    const bool canUnlock = coinWallet.GetCoinBalance() >= item.ValueToUnlock;
    valueToUnlockAmount->SetText(fmt::format("x{}", item.ValueToUnlock));
    valueToUnlockAmount->color = canUnlock ? CoinColorCanUnlock : CoinColorCantUnlock;
}

bool GameItemButton::OnPlayerCoinsChanged(const PlayerCoinsChangedMessage&)
{
    if (const framework::GameItem* item = GameItem()) ShowPrice(*item);
    return true;
}

// ---- taps

void GameItemButton::OnClick()
{
    if (const framework::GameItem* item = GameItem()) item->IsUnlocked ? ClickUnlocked() : ClickLocked();
}

void GameItemButton::SelectItem()
{
    GameManager::Instance()->Select(*GameItem());
    PreferencesFactory::Save();
}

void GameItemButton::ClickUnlocked()
{
    const int number = GameItem()->Number;
    SelectItem();
    if (SelectionMode == SelectionModeType::ClickThrough && !ClickUnlockedSceneToLoad.empty())
        GameManager::LoadSceneWithTransitions(FormatText(ClickUnlockedSceneToLoad, {number}));
}

void GameItemButton::ClickLocked()
{
    if (SelectionMode == SelectionModeType::Select) SelectItem();
    if (ClickToUnlock && GameItem()->UnlockWithCoins) OfferToUnlock();
}

// ---- buying: asked for, done, then told

void GameItemButton::OfferToUnlock()
{
    framework::GameItem& item = *GameItem();
    if (coinWallet.GetCoinBalance() < item.ValueToUnlock)
    {
        if (ShowNotEnoughCoinsWindow) NotEnoughCoinsDialog.Tell(item);
    }
    else if (ShowConfirmWindow)
        ConfirmDialog.Ask(item, this, [this] { ProcessUnlock(); });
    else
        ProcessUnlock();
}

void GameItemButton::ProcessUnlock()
{
    framework::GameItem* item = GameItem();
    if (!item || !IBaseGameItemManager::Purchase(*item)) return;
    auto show = [item = Ref(item)] { item->Manager->Unlocked(item); };
    ShowUnlockWindow ? UnlockDialog.Tell(*item, this, show) : show();
}

void GameItemButton::UnlockIfGameItemMatches(framework::GameItem* bought)
{
    if (GameItem() == bought) Unlock();
}

void GameItemButton::Unlock()
{
    framework::GameItem& item = *GameItem();
    item.IsUnlocked = item.IsUnlockedAnimationShown = true;
    item.UpdatePreferences();
    PreferencesFactory::Save();
    if (auto* animator = Get<Animator>())
        animator->SetTrigger("Unlock");
    else
        SetupDisplay();
}

}
