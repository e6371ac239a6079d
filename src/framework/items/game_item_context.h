// How a component finds the game item that it is about, and learns of changes.
#pragma once

#include "engine/core/component.h"
#include "framework/items/game_item_manager.h"
#include "framework/messaging/messenger.h"

#include <string>

namespace framework
{

class GameItemContextBase;
template <class T>
class SelectionChangedMessage;

struct GameItemContext
{
    enum class ContextModeType {
        Selected, // the one selected in its manager
        ByNumber,
        FromLoop, // the one that the component was created for; see GameItemManager::CreateFor
        Reference // that of another component
    };

    ContextModeType ContextMode = ContextModeType::Selected;
    int Number = 0;
    Ref<GameItemContextBase> ReferencedGameItemContextBase;
    bool ReactToChanges = true; // older scenes give it; whoever is about the selected item always follows it

    // None where there is no such item. The manager may be none too.
    GameItem* GetGameItem(const IBaseGameItemManager* manager) const;
    // The same, but an item found by number or in a loop stays the one.
    GameItem* KeepGameItem(const IBaseGameItemManager* manager);
    void SetGameItem(GameItem* item) { kept = item; }
    // The mode at the end of the references. Reference where one is missing.
    ContextModeType GetReferencedContextMode() const;

private:
    GameItemContextBase* EndOfReferences() const;

    Ref<GameItem> kept;
};

// Base of the components that are about an item.
class GameItemContextBase : public Component
{
    COMPONENT(GameItemContextBase)

public:
    GameItemContext Context;

    framework::GameItem* GameItem() { return Context.KeepGameItem(GetIBaseGameItemManager()); }
    // In place of the one found by number or in a loop.
    void SetGameItem(framework::GameItem* item) { Context.SetGameItem(item); }
    template <class T>
    T* GetGameItem()
    {
        return dynamic_cast<T*>(GameItem());
    }
    // Of the kind of items that the component is about; none where there is none yet.
    virtual IBaseGameItemManager* GetIBaseGameItemManager() const = 0;

protected:
    void OnCreate() override;
};

// Does its work at the start, again when another item is selected, if it is about the selected one, and in every
// new language.
class GameItemContextBaseRunnable : public GameItemContextBase
{
    COMPONENT(GameItemContextBaseRunnable)

protected:
    virtual void RunMethod(bool isStart) = 0;
    virtual void LanguageChanged();
    void OnStart() override;

private:
    void FollowSelection();
    void SelectedChanged() { RunMethod(false); }
    bool WorldChanged(const SelectionChangedMessage<World>& message);
};

// About an item of the kind that the scene chooses.
class GameItemContextBaseSelectableTypeRunnable : public GameItemContextBaseRunnable
{
    COMPONENT(GameItemContextBaseSelectableTypeRunnable)

public:
    GameConfiguration::GameItemType GameItemType = GameConfiguration::GameItemType::Character;
    IBaseGameItemManager* GetIBaseGameItemManager() const override;
};

// Does its work also whenever one counter of the item changes.
class GameItemContextBaseSelectableTypeRunnableCounter : public GameItemContextBaseSelectableTypeRunnable
{
    COMPONENT(GameItemContextBaseSelectableTypeRunnableCounter)

public:
    std::string Counter;

protected:
    // Of the item that the component is about now. None where there is no item, or it has no such counter.
    framework::Counter* CounterReference();
    void OnStart() override;

private:
    template <class M>
    bool CounterChanged(const M& message);
};

}
