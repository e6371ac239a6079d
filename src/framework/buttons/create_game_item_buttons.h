// Fills its object with a button for each item of a kind: Level_1, Level_2 and so on. Many of them come over
// several frames, so that none takes long.
#pragma once

#include "framework/buttons/game_item_button.h"

#include <string>

namespace framework
{

class CreateGameItemButtons : public Component
{
    COMPONENT(CreateGameItemButtons)

public:
    static constexpr int MostInAFrame = 80;

    Ref<Object> Prefab; // with a button for items of this kind
    // What the buttons get.
    GameItemButton::SelectionModeType SelectionMode = GameItemButton::SelectionModeType::ClickThrough;
    std::string ClickUnlockedSceneToLoad;
    bool ClickToUnlock = false;

protected:
    virtual IBaseGameItemManager* GetIBaseGameItemManager() const = 0;

private:
    void OnEnable() override;
    Routine CreateButtons();
    void CreateButton(framework::GameItem& item);

    size_t made = 0;
    bool isComplete = false;
};

// The base of what arranges these buttons, such as a view that scrolls from one to the next. It stands on the
// parent of the list, switched off, and is switched on when all buttons are there.
class WaitsForItemButtons : public Component
{
    COMPONENT(WaitsForItemButtons)
};

}
