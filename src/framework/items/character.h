// A character that the player can choose.
#pragma once

#include "framework/items/game_item.h"

namespace framework
{

class Character : public GameItem
{
    SCENE_CLASS(Character)

public:
    static constexpr GameItemKind Kind{"Character", "C", &GameConfiguration::CharacterCounterConfiguration};
    Character() : GameItem(Kind) {}
};

}
