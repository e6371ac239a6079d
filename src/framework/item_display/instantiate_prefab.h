// Creates the template that the selected item has for a purpose, when its Run says.
#pragma once

#include "framework/items/game_item_manager.h"
#include "framework/utilities/run_on_state.h"

#include <string>

namespace framework
{

class InstantiatePrefab : public RunOnState
{
    COMPONENT(InstantiatePrefab)

public:
    GameItem::LocalisableType PrefabType = GameItem::LocalisableType::Custom;
    std::string Name;   // of a custom one
    Ref<Object> Parent; // none: its own object
    bool WorldPositionStays = false;

protected:
    virtual IBaseGameItemManager* GetIBaseGameItemManager() const = 0;
    void OnCreate() override;
    void RunMethod() override;

private:
    Ref<GameItem> CurrentItem; // the one that was selected when the component was created
};

}
