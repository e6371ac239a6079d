#include "framework/items/game_item_context.h"

#include "engine/core/log.h"
#include "framework/items/item_messages.h"

namespace framework
{

using enum GameItemContext::ContextModeType;

SCENE_FIELDS(GameItemContextBaseRunnable)
SCENE_FIELDS(GameItemContext, ContextMode, Number, ReferencedGameItemContextBase, ReactToChanges)
SCENE_FIELDS(GameItemContextBase, Context)
SCENE_FIELDS(GameItemContextBaseSelectableTypeRunnable, GameItemType)
SCENE_FIELDS(GameItemContextBaseSelectableTypeRunnableCounter, Counter)

GameItemContextBase* GameItemContext::EndOfReferences() const
{
    GameItemContextBase* end = ReferencedGameItemContextBase;
    for (int steps = 0; end && end->Context.ContextMode == Reference; ++steps)
    {
        if (steps == 100)
        {
            log::Error("{}: the references between item contexts lead in a circle", end->Owner().Path());
            return nullptr;
        }
        end = end->Context.ReferencedGameItemContextBase;
    }
    return end;
}

GameItemContext::ContextModeType GameItemContext::GetReferencedContextMode() const
{
    if (ContextMode != Reference) return ContextMode;
    const GameItemContextBase* end = EndOfReferences();
    return end ? end->Context.ContextMode : Reference;
}

GameItem* GameItemContext::GetGameItem(const IBaseGameItemManager* manager) const
{
    if (ContextMode == Reference)
    {
        GameItemContextBase* end = EndOfReferences();
        return end ? end->GameItem() : nullptr;
    }
    if (!manager) return nullptr;
    return ContextMode == Selected   ? manager->BaseSelected()
           : ContextMode == ByNumber ? manager->BaseGetItem(Number)
                                     : manager->BaseEnumeratorCurrent();
}

GameItem* GameItemContext::KeepGameItem(const IBaseGameItemManager* manager)
{
    const bool stays = ContextMode == ByNumber || ContextMode == FromLoop;
    if (!stays || !kept) kept = GetGameItem(manager);
    return kept;
}

void GameItemContextBase::OnCreate()
{
    if (Context.ContextMode == FromLoop) GameItem();
}

void GameItemContextBaseRunnable::OnStart()
{
    if (Context.GetReferencedContextMode() == Selected)
    {
        FollowSelection();
        GameManager::SafeAddListener(this, &GameItemContextBaseRunnable::WorldChanged);
    }
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &GameItemContextBaseRunnable::LanguageChanged);
    RunMethod(true);
}

void GameItemContextBaseRunnable::FollowSelection()
{
    IBaseGameItemManager* manager = GetIBaseGameItemManager();
    if (!manager) return;
    manager->SelectedChanged.Remove(this, &GameItemContextBaseRunnable::SelectedChanged);
    manager->SelectedChanged.Add(this, &GameItemContextBaseRunnable::SelectedChanged);
}

// Another world brings levels of its own, and another manager with them.
bool GameItemContextBaseRunnable::WorldChanged(const WorldChangedMessage&)
{
    FollowSelection();
    RunMethod(false);
    return true;
}

void GameItemContextBaseRunnable::LanguageChanged() { RunMethod(false); }

IBaseGameItemManager* GameItemContextBaseSelectableTypeRunnable::GetIBaseGameItemManager() const
{
    return GameManager::GetIBaseGameItemManager(GameItemType);
}

framework::Counter* GameItemContextBaseSelectableTypeRunnableCounter::CounterReference()
{
    framework::GameItem* item = GameItem();
    return item ? item->GetCounter(item->GetCounterIndex(Counter)) : nullptr;
}

// It listens while it is hidden too, or it would come back with an old amount.
void GameItemContextBaseSelectableTypeRunnableCounter::OnStart()
{
    using Self = GameItemContextBaseSelectableTypeRunnableCounter;
    if (framework::GameItem* item = GameItem()) item->GetCounter(Counter); // says once that there is none
    GameManager::SafeAddListener(this, &Self::CounterChanged<CounterIntAmountChangedMessage>);
    GameManager::SafeAddListener(this, &Self::CounterChanged<CounterFloatAmountChangedMessage>);
    GameItemContextBaseSelectableTypeRunnable::OnStart();
}

template <class M>
bool GameItemContextBaseSelectableTypeRunnableCounter::CounterChanged(const M& message)
{
    framework::GameItem* item = GameItem();
    if (item && message.GameItem == item && message.Identifier == item->GetCounterIndex(Counter)) RunMethod(false);
    return true;
}

}
