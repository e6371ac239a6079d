#include "races/ai_player.h"

#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/runtime.h"

SCENE_FIELDS(AIPlayer, Flag, Driver, Names)
SCENE_FIELDS(AINamesData, AllAIPlayers)

BEFORE_FIRST_SCENE([] { KRVGameConstants::currentAIPlayer = nullptr; })

void AIPlayer::SetRandomName()
{
    nameIndex = Names.empty() ? 0 : engine::random::Int(0, static_cast<int>(Names.size()) - 1);
}

AIPlayer* AINamesData::GetRandomAIPlayer()
{
    if (AllAIPlayers.empty()) return nullptr;
    AIPlayer& chosen = AllAIPlayers[engine::random::Int(0, static_cast<int>(AllAIPlayers.size()) - 1)];
    chosen.SetRandomName();
    return &chosen;
}
