#include "races/multiplayer_ai_color_switch.h"

#include "core/state/cars.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"

SCENE_FIELDS(MultiplayerAiColorSwitch)
SCENE_OPERATIONS(MultiplayerAiColorSwitch, SetRandomColor)

void MultiplayerAiColorSwitch::SetRandomColor()
{
    KRVGameConstants::OpponentCarColorNo() = engine::random::Int(0, ColorCount() - 1);
}

void MultiplayerAiColorSwitch::OnEnable()
{
    SwitchColor(KRVGameConstants::OpponentCarColorNo());
    LightForTheScene();
}
