#include "rules/instructor/patience.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/level_controller.h"

using namespace engine;

SCENE_FIELDS(Patience, rule, mistakes)

void Patience::OnStart()
{
    if (!rule.empty() && !classes::Find(rule)) log::Warning("{}: no zones are called \"{}\"", Owner().Path(), rule);
}

void Patience::OnCreate()
{
    judge::ruleBroken.Add(this, [this](const Component& zone) {
        const ClassInfo* kind = classes::Find(rule);
        const bool counts = rule.empty() || (kind && zone.Class().DerivesFrom(*kind));
        if (!counts || ++made < mistakes) return;
        isGone = true;
        LevelController::Instance()->LoseTheGame();
    });
}
