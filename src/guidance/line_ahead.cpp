#include "guidance/line_ahead.h"

#include "engine/core/field_types.h"
#include "engine/render/line_renderer.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(LineAhead)

void LineAhead::OnStart()
{
    if (const LineRenderer* line = Owner().Get<LineRenderer>()) whole = city::Curve(line->points);
}

void LineAhead::OnFrame()
{
    constexpr float Gap = 4; // metres, from the middle of the car
    const auto level = LevelController::Instance();
    LineRenderer* line = Owner().Get<LineRenderer>();
    if (!line || !level || !level->myCar) return;
    const float begin = whole.NearestTo(Owner().ToLocal(level->myCar->Owner().Position())).distance + Gap;
    line->points = whole.Part(std::min(begin, whole.Length()), whole.Length()).Points();
}
