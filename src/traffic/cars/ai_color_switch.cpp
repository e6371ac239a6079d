#include "traffic/cars/ai_color_switch.h"

#include "engine/core/field_types.h"
#include "engine/core/random.h"

SCENE_FIELDS(AiColorSwitch)

void AiColorSwitch::OnEnable()
{
    SwitchColor(engine::random::Int(0, ColorCount() - 1));
    LightForTheScene();
}
