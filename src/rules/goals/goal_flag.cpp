#include "rules/goals/goal_flag.h"

#include "engine/animation/animator.h"
#include "engine/core/palette.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/ui/image.h"
#include "rules/goals/main_parker.h"
#include "rules/goals/missed_goal.h"
#include "rules/player_car.h"
#include "vehicle/drive/level_controller.h"

static bool RollsBack(const Object& car)
{
    return glm::dot(LevelController::Instance()->myCar->myRigidbody->Velocity(), car.Forward()) <
           -MainParker::RestingSpeed;
}

void GoalFlag::SetUp()
{
    Object& pole = *goal.myCheckPoint;
    auto* animator = pole.Get<Animator>();
    if (animator && goal._checkpoint) animator->SetEnabled(false);
    height = pole.LocalPosition().y;
    if (Object* stop = pole.Find("Stop")) stop->SetActive(goal.isEndSpot);
    Object* sign = goal.isEndSpot ? pole.Find("Sign") : nullptr;
    if (auto* image = sign ? sign->Get<Image>() : nullptr) image->color = palette::Parse("red").value();
}

// From above it would cover the cars and people behind it: it stands higher than the eye, against the sky.
void GoalFlag::TurnToPlayer()
{
    const Camera* camera = goal.myCheckPoint ? Camera::Main() : nullptr;
    if (!camera || time::Scale() < 0.8f) return;
    const Vector3 eye = camera->Owner().Position();
    constexpr float Near = 16;               // metres: nearer, it would cover the street
    constexpr float Radius = 0.9f, Most = 4; // metres that it rises, where a camera flies
    Vector3 place = goal.myCheckPoint->LocalPosition();
    place.y = Clamp(eye.y + Radius - goal.Owner().Position().y, height, height + Most);
    goal.myCheckPoint->SetLocalPosition(place);
    const Vector3 level{eye.x, goal.myCheckPoint->Position().y, eye.z};
    goal.myCheckPoint->LookAt(level);
    goal.myCheckPoint->SetLocalScale(Vector3(Clamp01(glm::distance(level, goal.myCheckPoint->Position()) / Near)));
}

Routine GoalFlag::Judge()
{
    bool isReached = false, isMeant = false;
    for (; goal.checks == 1; co_await Seconds(0.1f))
    {
        if (goal.ComesLater()) continue;
        // On whichever side of the street, but not coming towards it; and where it can't be seen, only along its street.
        const Object* car = PlayerCar();
        const float alike = goal.myCheckPoint ? 0 : 0.7f;
        if (car && goal.Owner().Get<MissedGoal>() && glm::dot(car->Forward(), goal.Owner().Forward()) < alike) continue;
        isMeant = true;
        if (goal.isEndSpot && PlayerVelocity() >= goal.RestingSpeed) continue;
        const auto level = LevelController::Instance();
        if (level && !level->IsUndecided()) continue; // a wreck has slid into it, and may yet drive on
        // Nobody takes the whole way in reverse. Whoever has missed the flag and backs up to it has it.
        if (car && !goal.isEndSpot && RollsBack(*car) && glm::dot(car->Forward(), goal.Owner().Forward()) < 0)
        {
            goal.Ask(Notice::Of("Rules.Forward"),
                     [this](const Object& car) { return goal.checks > 0 && RollsBack(car); });
            continue;
        }
        if (const float ahead = car ? car->ToLocal(goal.Owner().Position()).z : 0;
            goal.reach > 0 && std::abs(ahead) > goal.reach)
        {
            goal.Ask(ahead > 0 ? Notice::Of("Rules.Park.Forward")
                               : goal.BackUp(LocalisableText::CreateLocalised("Rules.Park.Back")));
            continue;
        }
        goal.Report();
        isReached = true;
        if (!goal.isEndSpot) break;
    }
    if (goal.isEndSpot && isMeant && !isReached)
        goal.Ask(goal.BackUp(LocalisableText::CreateLocalised("Rules.StopAtFlag")),
                 [this](const Object& car) { return goal.MayBackUp(car); });
}
