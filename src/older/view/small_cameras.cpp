#include "older/view/small_cameras.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"

SCENE_FIELDS(Orbit, player, distance, xSpeed, ySpeed)
SCENE_FIELDS(CameraClass, speedMod)
SCENE_FIELDS(CarCameras)
SCENE_FIELDS(CamAutoStop)
SCENE_FIELDS(CamEffect)

void Orbit::OnStart()
{
    x = Owner().Angles().y;
    y = Owner().Angles().x;
}

void Orbit::OnLateFrame()
{
    if (!player)
    {
        player = FindObjectWithTag("Car");
        return;
    }
    if (!input::Touches().empty())
    {
        x += input::Axis("Mouse X") * xSpeed * distance * 0.02f;
        y -= input::Axis("Mouse Y") * ySpeed * 0.02f;
        const Quaternion turn = FromEuler({y, x, 0});
        Owner().SetPlace(player->Position() + turn * Vector3(0, 0, -distance), turn);
        if (input::IsKeyDown("Right Button")) player->SetAngles({0, x, 0});
    }
    if (input::WasKeyPressed("Middle Button"))
    {
        click = !click;
        if (click) curDist = distance;
        distance = click ? -1 : curDist;
    }
    const Ray sight{player->Position(), Owner().Position() - player->Position()};
    if (const auto hit = physics::Raycast(sight, std::abs(distance))) Owner().SetPosition(hit->point);
}

void CameraClass::OnFrame() { Owner().SetRotation(AngleAxis(speedMod * time::Delta(), Up) * Owner().Rotation()); }
