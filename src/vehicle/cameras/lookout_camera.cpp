#include "vehicle/cameras/lookout_camera.h"

#include "city/road_graph.h"
#include "city/terrain.h"
#include "core/once.h"
#include "engine/cameras/camera_brain.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(LookoutCamera, lookout, widest, widerAtLine)

void LookoutCamera::OnFrame()
{
    constexpr float Going = 1.5f, Returning = 2; // seconds
    const auto* car = follow ? follow->GetInParents<VehicleControl>() : nullptr;
    const bool isAtLine = car && LaneAtLine(*car);
    const float before =
        std::exchange(share, MoveToward(share, isAtLine, time::Delta() / (isAtLine ? Going : Returning)));
    Widen(car ? car->speed : 0);
    if (share == 1 && before < 1 && lookout.y > 0) Explain();
}

void LookoutCamera::Widen(float speed)
{
    constexpr float Calm = 20, Fast = 110; // as the speedometer shows it
    constexpr float Pace = 8;              // degrees in a second
    rush = MoveToward(rush, widest * city::Smooth(InverseLerp(Calm, Fast, speed)), Pace * time::Delta());
    const float before = std::exchange(widened, rush + widerAtLine * city::Smooth(share));
    fieldOfView += widened - before;
}

// How much of the way back the fog leaves: from afar neither the car nor who crosses would show.
static float ClearPart()
{
    constexpr float Thick = 45, Thin = 120; // metres to half the view
    constexpr float Least = 0.25f;
    const Daylight* day = Daylight::Current();
    return day && day->fog ? Lerp(Least, 1, InverseLerp(Thick, Thin, day->fogDistance)) : 1;
}

// The first time one thinks that something broke. All views run, also while one looks from the seat, where nothing rises, and in
// fog it hardly does.
void LookoutCamera::Explain()
{
    const auto hud = DrivingHud::Instance();
    const auto* picture = Camera::Main() ? Camera::Main()->Get<CameraBrain>() : nullptr;
    const bool isShown = picture && picture->Shown() == this;
    if (!hud || !isShown || ClearPart() < 1 || WasOnce("LookoutExplained")) return;
    const Notice notice = Notice::Of("Lookout.Explained").While(this, [this] { return share > 0; });
    hud->ShowNotificationPanel(Mood::Calm, notice.Then([] { Once("LookoutExplained"); }));
}

// Behind a bus it is nearly as far away already.
Vector3 LookoutCamera::Arm() const
{
    const Vector3 arm = VirtualCamera::Arm();
    const float higher = std::max(lookout.y - arm.y, 0.0f), further = std::min(lookout.z - arm.z, 0.0f);
    return arm + Vector3(0, higher, further) * (city::Smooth(share) * ClearPart());
}

const city::Lane* LookoutCamera::LaneAtLine(const VehicleControl& car)
{
    constexpr float Slow = 22;               // on the speedometer: at a yield sign nobody has to stand
    constexpr float Before = 15, Behind = 3; // metres from the middle of the car to the line
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!roads || car.Backward || car.speed > Slow) return nullptr;
    const city::LanePlace place = roads->NearestLane(car.Owner().Position(), car.Owner().Forward());
    constexpr float Beside = 3; // metres from the middle of its lane: it has run over the corner
    if (!place || place.apart > Beside) return nullptr;
    const city::Lane& lane = roads->lanes[place.lane];
    const float way = lane.stopLine - place.distance;
    const bool givesWay =
        lane.rule == city::Rule::RightFirst || lane.rule == city::Rule::Yield || lane.rule == city::Rule::Stop;
    // Before tracks a gate tells when trains come.
    const auto isCar = [&](int other) { return !roads->lanes[other].isTram; };
    const auto meetsCars = [&](int next) { return std::ranges::any_of(roads->lanes[next].yieldsTo, isCar); };
    return givesWay && way < Before && way > -Behind && std::ranges::any_of(lane.next, meetsCars) ? &lane : nullptr;
}
