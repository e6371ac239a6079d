#include "rules/goals/checkpointer.h"

#include "core/state/drive_result.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "rules/player_car.h"

#include <charconv>

SCENE_FIELDS(CheckpointCollision)
SCENE_FIELDS(LevelEndZone)
SCENE_OPERATIONS(Checkpointer, SetLast, PointAt)

namespace
{
void Gather(Object& object, std::vector<Ref<Object>>& list)
{
    if (!object.IsActive()) return;
    list.push_back(object);
    for (Object* child : object.Children()) Gather(*child, list);
}
}

void Checkpointer::OnStart()
{
    constexpr float Step = 0.05f; // seconds
    arrow = FindObject("CheckpointArrow");
    if (!arrow) log::Warning("No Checkpoint Arrow found.");
    Gather(Owner(), cp);
    CallEvery("PointAt", Step, Step);
}

void Checkpointer::PointAt()
{
    if (!arrow || lookAtIndex >= static_cast<int>(cp.size())) return;
    const Quaternion wanted = LookRotation(cpPosition - arrow->Position());
    arrow->SetRotation(glm::slerp(arrow->Rotation(), wanted, Clamp01(5 * time::Delta())));
}

void Checkpointer::SetLast(int last)
{
    lookAtIndex = last + 1;
    const bool hasNext = lookAtIndex >= 0 && lookAtIndex < static_cast<int>(cp.size());
    if (hasNext) cpPosition = cp[lookAtIndex]->Position();
    if (arrow) arrow->SetActive(hasNext);
}

void CheckpointCollision::OnTriggerEnter(Collider& other)
{
    const std::string& name = Owner().name;
    int number = 0;
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    auto* route = Owner().GetInParents<Checkpointer>();
    if (route && IsPlayerCar(other) && error == std::errc() && end == name.data() + name.size()) route->SetLast(number);
}

void LevelEndZone::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || !PlayerCar()) return;
    drive::LostBy(Loss::Runway);
    LevelController::Instance()->LoseTheGame();
}
