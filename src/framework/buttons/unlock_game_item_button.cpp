#include "framework/buttons/unlock_game_item_button.h"

#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "framework/game/game_manager.h"
#include "framework/items/coin_wallet.h"
#include "framework/items/player.h"
#include "framework/preferences/preferences_factory.h"
#include "platform/analytics.h"

namespace framework
{

SCENE_FIELDS(UnlockGameItemButton, UnlockMode, MaxFailedUnlocks, DisableIfCanNotUnlock, ShowConfirmWindow,
             ShowUnlockWindow, CanNotUnlockDialog, ConfirmDialog, UnlockedDialog, AlreadyUnlockedDialog)
SCENE_OPERATIONS(UnlockGameItemButton, Unlock)

UnlockGameItemButton::UnlockGameItemButton()
{
    auto key = [](const char* text) { return LocalisableText::CreateLocalised(text); };
    const LocalisableText title = key(".Unlock.Title"), existing = key(".Unlock.Existing.Text2");
    CanNotUnlockDialog = {title, key(".Unlock.NotEnoughCoins"), existing, ItemDialog::DialogSpriteType::None};
    ConfirmDialog = {title, key(".Unlock.Confirm.Text1")};
    UnlockedDialog = {title, key(".Unlock.New.Text1"), key(".Unlock.New.Text2")};
    AlreadyUnlockedDialog = {title, key(".Unlock.Existing.Text1"), existing};
}

void UnlockGameItemButton::OnCreate()
{
    using Context = GameItemContext::ContextModeType;
    switch (UnlockMode)
    {
    case UnlockModeType::Selected: this->Context.ContextMode = Context::Selected; break;
    case UnlockModeType::ByNumber: this->Context.ContextMode = Context::ByNumber; break;
    case UnlockModeType::FromLoop: this->Context.ContextMode = Context::FromLoop; break;
    case UnlockModeType::Reference: this->Context.ContextMode = Context::Reference; break;
    default: break;
    }
    GameItemContextBaseRunnable::OnCreate();
    if (auto* button = Get<Button>()) button->clicked.Add(this, &UnlockGameItemButton::Unlock);
}

UnlockGameItemButton::ManagerMode UnlockGameItemButton::Mode() const
{
    return UnlockMode <= UnlockModeType::NextLocked ? static_cast<ManagerMode>(UnlockMode) : ManagerMode::GameItem;
}

void UnlockGameItemButton::OnFrame()
{
    const bool canBeTapped = CanBeTapped();
    if (auto* button = Get<Button>()) button->SetInteractable(canBeTapped);
    if (auto* animator = Get<Animator>()) animator->SetEnabled(canBeTapped);
}

bool UnlockGameItemButton::CanBeTapped()
{
    const IBaseGameItemManager* items = GetIBaseGameItemManager();
    if (!items) return false;
    if (!DisableIfCanNotUnlock) return items->HasMoreLockedCoinUnlockableItems();
    const int coins = coinWallet.GetCoinBalance();
    if (Mode() != ManagerMode::GameItem) return items->CanTryCoinUnlocking(Mode(), coins);
    const framework::GameItem* item = GameItem();
    return item && !item->IsUnlocked && coins >= item->ValueToUnlock;
}

void UnlockGameItemButton::Unlock()
{
    const IBaseGameItemManager* items = GetIBaseGameItemManager();
    if (!items) return;
    const int coins = coinWallet.GetCoinBalance();
    framework::GameItem* item =
        Mode() == ManagerMode::GameItem
            ? GameItem()
            : items->GetItemToTryCoinUnlocking(Mode(), coins, FailedUnlocks(), MaxFailedUnlocks);
    if (item) picked = item;
    if (!item || coins < item->ValueToUnlock)
    {
        if (framework::GameItem* about = picked ? picked.Get() : items->FirstCoinUnlockableItem())
            CanNotUnlockDialog.Tell(*about);
    }
    else if (ShowConfirmWindow)
        ConfirmDialog.Ask(*item, this, [this] { Pay(); });
    else
        Pay();
}

void UnlockGameItemButton::Pay()
{
    if (!picked) return;
    const bool wasUnlocked = picked->IsUnlocked;
    {
        const PreferencesFactory::Together together;
        ProcessUnlock();
        if (!picked->IsUnlocked) return CanNotUnlockDialog.Tell(*picked); // the coins went elsewhere meanwhile
        if (ShowUnlockWindow) SetFailedUnlocks(wasUnlocked ? FailedUnlocks() + 1 : 0);
    }
    auto show = [item = picked, wasUnlocked] {
        if (!wasUnlocked) item->Manager->Unlocked(item);
    };
    ShowUnlockWindow ? (wasUnlocked ? AlreadyUnlockedDialog : UnlockedDialog).Tell(*picked, this, show) : show();
}

void UnlockGameItemButton::ProcessUnlock()
{
    if (picked->IsUnlocked)
    {
        const bool isBadLuck = Mode() != ManagerMode::GameItem; // a tap on a certain item pays for it once
        if (isBadLuck && coinWallet.GetCoinBalance() >= picked->ValueToUnlock)
            coinWallet.UpdateCoinBalance(-picked->ValueToUnlock);
    }
    else if (IBaseGameItemManager::Purchase(*picked))
        platform::Analytics().Log(Key(".Unlock"), {{"number", int64_t{picked->Number}},
                                                   {"timesplayed", int64_t{GameManager::Instance()->TimesGamePlayed}}});
}

int UnlockGameItemButton::FailedUnlocks() const
{
    return GameManager::Instance()->GetPlayer()->GetSetting<int>(Key(".FailedUnlockAttempts"));
}

void UnlockGameItemButton::SetFailedUnlocks(int count) const
{
    Player& player = *GameManager::Instance()->GetPlayer();
    player.SetSetting(Key(".FailedUnlockAttempts"), count);
    player.UpdatePreferences();
}

std::string UnlockGameItemButton::Key(std::string_view name) const
{
    return fmt::format("{}{}", GetIBaseGameItemManager()->IdentifierBase(), name);
}

}
