// The button of a level: a GameItemButton with the stars that the player has won.
//
// It shows and hides those of these children that it finds: StarsWon, and for each star from 1 to 4 Star1Won and
// Star1NotWon.
#pragma once

#include "framework/buttons/game_item_button.h"

#include <array>

namespace framework
{

class LevelButton : public GameItemButton
{
    COMPONENT(LevelButton)

public:
    IBaseGameItemManager* GetIBaseGameItemManager() const override { return ManagerOf<Level>(); }
    void SetupDisplay() override;

protected:
    void OnCreate() override;

private:
    struct Star
    {
        Ref<Object> won, notWon;
    };
    Ref<Object> starsWon;
    std::array<Star, 4> stars;
};

}
