#include "rules/instructor/patience.h"

#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(Patience, rule, about, mistakes)

namespace
{
void RegainPatience() { Patience::isGone = false; }
BEFORE_FIRST_SCENE(RegainPatience)
}

void Patience::OnCreate() { judge::ruleBroken.Add(this, &Patience::Hear); }

void Patience::Hear(judge::Rule broken, const Object* zone)
{
    if (about && !(zone && zone->IsChildOf(*about))) return;
    if (rule != judge::Rule::Any && rule != broken) return;
    if (std::exchange(deed, judge::deeds.size()) == judge::deeds.size() || ++made < mistakes) return;
    isGone = true;
    LevelController::Instance()->LoseTheGame();
}
