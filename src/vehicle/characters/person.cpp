#include "vehicle/characters/person.h"

#include "engine/animation/animator.h"
#include "engine/core/time.h"

SCENE_FIELDS(Person, model)
SCENE_NEEDS(Person, model)
SCENE_FIELDS(Striding, speed)

void Person::OnCreate()
{
    for (auto* part : Owner().GetAllInChildren<MeshRenderer>(true))
        if (!part->model) part->model = model;
}

float StrideOf(const Animator& person, float speed)
{
    return speed * person.speed * person.Owner().Scale().y * time::Delta();
}

void Striding::OnUpdate(Animator& person)
{
    Object& walker = person.Owner();
    walker.SetPosition(walker.Position() + walker.Forward() * StrideOf(person, speed));
}
