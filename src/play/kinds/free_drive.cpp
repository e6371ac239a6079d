#include "play/kinds/free_drive.h"

#include "core/state/device.h"
#include "core/state/neighbours.h"
#include "core/state/run.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "play/level/game_play_manager.h"
#include "services/firebase_helper.h"
#include "vehicle/driving/vehicle_control.h"

using namespace KRVGameConstants;

// What it adds to the road.
static constexpr const char* FreeDriveScenes[] = {"StarSpawn", "CarBluePrints", "MiniMapScene", "PasMission_City1"};
static constexpr const char* FreeDriveSceneOfBetterDevices = "Staging";

FreeDriving::FreeDriving()
{
    isLesson = false;
    isEndless = true;
    menu = MENUSTATE::FreeDrive_Menu;
}

void FreeDriving::Begin()
{
    *this = {};
    for (const char* scene : FreeDriveScenes) scenes::Add(scene);
    if (QLevel > 0) scenes::Add(FreeDriveSceneOfBetterDevices);
}

void FreeDriving::Introduced(GamePlayManager& level)
{
    DriveKind::Introduced(level);
    if (const auto map = MinimapUIHandler::Instance()) map->ShowMap(3.5f);
}

void FreeDriving::Describe(AnalyticsEvent& begins) const { begins.With("level", static_cast<int>(freeDriveMode) + 1); }

// On a flower bed, or between two houses, however much gas it gets. Whoever has tried several times, or backwards too, needs help
// sooner than a foot that stays on the gas: he may still read how to back up.
const char* FreeDriving::Help(GamePlayManager& level)
{
    constexpr float Patience = 15, Try = 1; // seconds, and those that each new try adds
    constexpr float Backwards = 3;          // how much more a try in reverse counts
    constexpr float Room = 1;               // metres
    const VehicleControl& car = *level.myCar;
    const Vector3 here = car.Owner().Position();
    if (glm::distance(here, heldAt) > Room) heldAt = here, triedInVain = 0;
    const bool backs = car.currentGear == 0 && !car.NeutralGear;
    const bool tries = !car.brake && !car.NeutralGear && (car.accelFwd > 0 || (backs && car.accelBack < 0));
    if (tries) triedInVain += time::Delta() * (backs ? Backwards : 1) + (wasTrying ? 0 : Try);
    wasTrying = tries;
    if (triedInVain < Patience) return nullptr;
    triedInVain = 0;
    return "Rules.Freed";
}

// ---- Its end

void FreeDriving::Left() { neighbours.FreeDriveLeft(); }

const char* FreeDriving::AsksBeforeLeaving() const
{
    return neighbours.IsMissionActive() ? "PauseWindow.Passenger" : nullptr;
}

std::pair<int, int> FreeDriving::Earned() const { return {coinsEarned_OpenWorld, bluePrintsEarned_Openworld}; }
