/*
 * Puts a sitting figure in place of a person who was hit. SitDown copies the victim's model and
 * size and picks a free place beside the car; OnFrame then slides the figure there within half a
 * second and removes it once the drive goes on.
 */
#include "vehicle/characters/dazed.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "vehicle/characters/person.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(Dazed)

namespace
{

// On the ground beside the car, where the driver sees it; on its other side, where something stands there.
Vector3 PlaceBeside(const Object& car, Vector3 victim)
{
    constexpr float Aside = 2.2f, Body = 0.45f, High = 1; // metres
    const Vector3 there = car.ToLocal(victim);
    // The victim's own side is tried first: at x = -0.5 that is -2.2, then 2.2. A side counts if
    // there is ground within a metre above or below, and nothing solid where the body would be.
    for (const float side : {there.x < 0 ? -1.0f : 1.0f, there.x < 0 ? 1.0f : -1.0f})
    {
        const Vector3 place = car.ToWorld({side * Aside, there.y, there.z}) + Up * High;
        const auto ground = physics::Raycast({place, -Up}, 2 * High);
        if (ground && physics::OverlapSphere(place, Body, {}, physics::Triggers::Ignored).empty()) return ground->point;
    }
    return victim;
}

}

void Dazed::SitDown(const Object& victim, const Object& car)
{
    const auto* person = victim.Get<Person>();
    if (!person) return;
    Object& figure = Instantiate(*resources::Load<Object>("People/Dazed"), nullptr,
                                 [&](Object& copy) { copy.Get<Person>()->model = person->model; });
    figure.name = "Dazed";
    figure.SetLocalScale(victim.Scale());
    auto& dazed = *figure.Get<Dazed>();
    dazed.from = victim.Position();
    dazed.to = PlaceBeside(car, dazed.from);
    // The height is dropped below, so the figure faces the car without tilting.
    const Vector3 middle = car.Position() - dazed.to;
    figure.SetPlace(dazed.from, LookRotation({middle.x, 0, middle.z}));
}

void Dazed::OnFrame()
{
    constexpr float Stumbles = 0.5f; // seconds
    time += time::Delta();
    Owner().SetPosition(Lerp(from, to, Clamp01(time / Stumbles)));
    const auto level = LevelController::Instance();
    const bool isLost = !level || !level->IsUndecided();
    // Goes on the change from lost to undecided, not merely while undecided; otherwise a figure
    // made before the loss is declared would vanish at once.
    if (std::exchange(wasLost, isLost) && !isLost) Owner().Destroy();
}
