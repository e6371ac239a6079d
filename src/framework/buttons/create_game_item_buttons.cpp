#include "framework/buttons/create_game_item_buttons.h"

namespace framework
{

SCENE_FIELDS(WaitsForItemButtons)
SCENE_FIELDS(CreateGameItemButtons, Prefab, SelectionMode, ClickUnlockedSceneToLoad, ClickToUnlock)
SCENE_NEEDS(CreateGameItemButtons, Prefab)

// A list that is hidden before all of its buttons are there goes on when it is shown again.
void CreateGameItemButtons::OnEnable()
{
    if (!isComplete) StartRoutine(CreateButtons());
}

Routine CreateGameItemButtons::CreateButtons()
{
    co_await EndOfFrame();
    if (!Prefab || !GetIBaseGameItemManager()) co_return;
    std::vector<Ref<GameItem>> items;
    for (GameItem* item : GetIBaseGameItemManager()->BaseItems()) items.push_back(item);
    for (; made < items.size(); ++made)
    {
        if (made > 0 && made % MostInAFrame == 0) co_await EndOfFrame();
        if (items[made]) CreateButton(*items[made]);
    }
    isComplete = true;
    const Object* parent = Owner().Parent();
    if (auto* waiting = parent ? parent->Get<WaitsForItemButtons>() : nullptr) waiting->SetEnabled(true);
}

void CreateGameItemButtons::CreateButton(GameItem& item)
{
    GetIBaseGameItemManager()->CreateFor(item, [&] {
        Instantiate(*Prefab, &Owner(), [&](Object& copy) {
            copy.name = fmt::format("{}_{}", item.IdentifierBase(), item.Number); // as its resource
            auto* button = copy.Get<GameItemButton>();
            if (!button) return;
            button->Context.ContextMode = GameItemContext::ContextModeType::FromLoop;
            button->SelectionMode = SelectionMode;
            button->ClickUnlockedSceneToLoad = ClickUnlockedSceneToLoad;
            button->ClickToUnlock = ClickToUnlock;
        });
    });
}

}
