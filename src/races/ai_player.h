// The opponents, by their countries.
#pragma once

#include "engine/core/assets.h"
#include "engine/ui/sprite.h"

struct AIPlayer
{
    Ref<Sprite> Flag;
    Ref<Object> Driver; // a template of People/
    std::vector<std::string> Names;
    int nameIndex = 0; // of the last opponent

    std::string Name() const { return Names.empty() ? "" : Names.at(nameIndex); }
    void SetRandomName();
};

class AINamesData : public DataAsset
{
    SCENE_CLASS(AINamesData)

public:
    std::vector<AIPlayer> AllAIPlayers;

    AIPlayer* GetRandomAIPlayer(); // none where there are none
};
