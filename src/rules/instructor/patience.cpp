#include "rules/instructor/patience.h"

#include "city/road_graph.h"
#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "framework/dialogs/dialog_manager.h"
#include "rules/goals/main_parker.h"
#include "rules/player_car.h"

SCENE_FIELDS(Patience, rule, about, mistakes)

namespace
{
void RegainPatience() { Patience::isGone = false; }
BEFORE_FIRST_SCENE(RegainPatience)
}

void Patience::OnCreate()
{
    judge::ruleBroken.Add(this, &Patience::Hear);
    if (mistakes > 1 && about && about->Find("Comes") && !about->GetInChildren<MainParker>(true))
        spare = Instantiate(*about, about->Parent(), [](Object& copy) { copy.SetActive(false); });
}

void Patience::Hear(judge::Rule broken, const Object* zone)
{
    if (about && !(zone && zone->IsChildOf(*about))) return;
    if (rule != judge::Rule::Any && rule != broken) return;
    if (std::exchange(deed, judge::deeds.size()) == judge::deeds.size()) return;
    if (++made >= mistakes)
        Explain(&Patience::Lose);
    else if (spare)
        Explain(&Patience::TryAgain);
}

// The world stands still meanwhile: behind the words one sees what has happened.
void Patience::Explain(void (Patience::*then)())
{
    const judge::Deed& last = judge::deeds.back();
    time::SetScale(0);
    const auto done = [this, then](framework::DialogInstance&) {
        time::SetScale(1);
        (this->*then)();
    };
    const auto* dialog =
        last.sign ? framework::DialogManager::Show(
                        "LessonMistake", {.Text = last.said, .Sprite = last.sign, .DoneCallback = {this, done}})
                  : nullptr;
    if (dialog) return;
    time::SetScale(1);
    (this->*then)();
}

void Patience::TryAgain()
{
    const std::string name = about->name;
    std::exchange(about, spare)->Destroy();
    spare = nullptr;
    about->name = name;
    about->SetActive(true);
    const auto* roads = city::RoadGraph::Current();
    if (!roads || !PlayerCar()) return;
    constexpr float Before = 25, Drop = 0.3f; // metres
    const Object& begins = *about->Find("Comes");
    const city::LanePlace start = roads->Ahead(roads->NearestLane(begins.Position(), begins.Forward()), -Before);
    PlayerCar()->SetPlace(roads->PositionOf(start) + Up * Drop, LookRotation(roads->WayOf(start)));
    RigidBody& body = *LevelController::Instance()->myCar->myRigidbody;
    body.SetVelocity(Vector3(0));
    body.SetAngularVelocity(Vector3(0));
}

void Patience::Lose()
{
    isGone = true;
    LevelController::Instance()->LoseTheGame();
}
