// An item of whatever else a game numbers.
#pragma once

#include "framework/items/game_item.h"

namespace framework
{

class GenericGameItem : public GameItem
{
    SCENE_CLASS(GenericGameItem)

public:
    static constexpr GameItemKind Kind{"GenericGameItem", "GGI",
                                       &GameConfiguration::DefaultGameItemCounterConfiguration};
    GenericGameItem() : GameItem(Kind) {}
};

}
