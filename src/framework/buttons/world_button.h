// The button of a world. Its levels become those of the game when it is tapped.
#pragma once

#include "framework/buttons/game_item_button.h"

namespace framework
{

class WorldButton : public GameItemButton
{
    COMPONENT(WorldButton)

public:
    IBaseGameItemManager* GetIBaseGameItemManager() const override { return ManagerOf<World>(); }

protected:
    void ClickUnlocked() override;
};

}
