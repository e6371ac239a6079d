#include "rules/instructor/patience.h"

#include "city/road_graph.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/localisation/localise_components.h"
#include "rules/goals/main_parker.h"
#include "rules/instructor/advice.h"
#include "rules/player_car.h"
#include "rules/scenery/on_the_way.h"
#include "rules/zones/keep_out.h"
#include "rules/zones/roadside.h"
#include "rules/zones/traffic_signal.h"
#include "traffic/cars/road_car.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_sound.h"

#include <numeric>

SCENE_FIELDS(Patience, rule, about, mistakes, back, praise, others, leader)
SCENE_FIELDS(ForgivesOnce, extremeKey)

namespace
{

// The player's car stands between where it begins and where it happens: it would wait for him, and he for it.
bool HasBegun(Object& situation)
{
    const Object* begin = situation.Find("Comes");
    const Vector3 car = PlayerCar()->Position();
    constexpr float Longest = 90; // metres
    return begin && glm::distance(car, situation.Position()) < Longest &&
           glm::dot(car - begin->Position(), begin->Forward()) > 0 &&
           glm::dot(situation.Position() - car, PlayerCar()->Forward()) > 0;
}

// Its cars may still stand around the player's, who has come through it before.
bool IsJustBehind(const Object& situation)
{
    constexpr float Near = 70; // metres
    const Vector3 to = situation.Position() - PlayerCar()->Position();
    return glm::length(to) < Near && glm::dot(to, PlayerCar()->Forward()) < 0;
}

bool HasGoal(const Object& situation) { return situation.GetInChildren<MainParker>(true); }

}

void Patience::OnCreate()
{
    judge::ruleBroken.Add(this, &Patience::Hear);
    LevelController::levelWon.Add(this, [this] { Praise(); });
    if (mistakes < 2) return;
    if (about)
        for (const OwnSign* situation : FindComponents<OwnSign>())
            if (situation->Owner().Find("Comes") && !HasGoal(situation->Owner())) Keep(situation->Owner());
    for (const auto& other : others) Keep(*other);
}

void Patience::OnStart() { HoldLeader(true); }

// It sets off with the player, however long he reads before.
void Patience::HoldLeader(bool stands)
{
    auto* car = leader ? leader->Get<RoadCar>() : nullptr;
    if (car) stands ? car->Hold(*this) : car->Release(*this);
}

void Patience::Keep(Object& thing)
{
    kept.push_back({thing, Instantiate(thing, thing.Parent(), [](Object& copy) { copy.SetActive(false); })});
}

void Patience::OnFrame()
{
    constexpr float Begins = 1; // metres per second
    const auto level = LevelController::Instance();
    if (leader && level && level->engineStarted && PlayerVelocity() > Begins) HoldLeader(false);
    // The card says it all; a notice would stand still above it, half faded.
    const auto hud = DrivingHud::Instance();
    if (std::exchange(isExplaining, false) && hud) hud->HideNotices();
    // The same crash has ended the drive, which has words of its own.
    if (card && !level->IsUndecided()) card->Done();
}

bool Patience::IsLesson(const judge::Deed& deed, const Object* where) const
{
    if (rule != judge::Rule::Any && rule != deed.rule) return false;
    return !about || (where && (where->IsChildOf(*about) || where->GetInParents<OwnSign>()));
}

void Patience::Praise() const
{
    const auto* kept = about ? about->GetInChildren<RoadsignFollowDetect>(true) : nullptr;
    const LocalisableText& own = kept ? kept->NotificationMessage : praise;
    const auto isOwn = [&](const Notice& said) { return said.text.Data == own.Data; };
    if (!own.Data.empty() && (!kept || std::ranges::any_of(judge::praises, isOwn))) judge::NameFirst(Notice::Of(own));
}

void Patience::Hear(const judge::Deed& deed, const Object* where)
{
    if (std::exchange(heard, deed.number) != deed.number) costsStar = judge::CostsStar(deed);
    if (!IsLesson(deed, where)) return;
    if (std::exchange(counted, deed.number) == deed.number || time::Scale() == 0) return;
    broken = deed.rule;
    zone = const_cast<Object*>(where);
    ++made;
    judge::hasLostLevel = AllMade() >= mistakes;
    if (judge::hasLostLevel)
        Explain(deed, &Patience::Lose);
    else if (!IsExaminer())
        Explain(deed, &Patience::TryAgain);
}

void Patience::Repeat(const char* advice, Object& where)
{
    broken = rule;
    zone = where;
    costsStar = false;
    Explain({.rule = rule, .advice = advice}, &Patience::TryAgain, "LessonRepeat");
}

// A lesson about several rules has one of these for each, and forgives no more than others do.
int Patience::AllMade() const
{
    const auto all = Owner().GetAll<Patience>();
    return std::accumulate(all.begin(), all.end(), 0, [](int sum, const Patience* one) { return sum + one->made; });
}

// The world stands still meanwhile: behind the words one sees what has happened.
void Patience::Explain(const judge::Deed& deed, void (Patience::*then)(), const char* dialog)
{
    const Advice advice(deed);
    const auto done = [this, then](framework::DialogInstance&) {
        time::Release(*this); // also where the car came to the goal with it
        if (!LevelController::Instance()->IsUndecided()) return;
        level_sound::muteEffects(false);
        (this->*then)();
    };
    const bool triesAgain = then == &Patience::TryAgain, saysNext = triesAgain ? !IsAtGoal() : AllMade() > 1;
    const LocalisableText next =
        LocalisableText::CreateLocalised(!triesAgain ? IsExaminer() ? "Exam.Over" : "Lesson.Over"
                                         : costsStar ? "Lesson.Again"
                                                     : "Lesson.OnceMore");
    told = advice.text;
    isExplaining = true;
    card = framework::DialogManager::Show(dialog, {.Text = advice.inFull,
                                                   .Text2 = saysNext ? next.GetValue() : "",
                                                   .Sprite = advice.sign,
                                                   .DoneCallback = {this, done}});
    if (!card) return (this->*then)();
    time::Hold(*this, 0);
    level_sound::muteEffects(true); // sirens too
}

// Of the situation: the car stays there, and tries again.
bool Patience::IsAtGoal() const
{
    const auto* situation = zone ? zone->GetInParents<OwnSign>() : nullptr;
    return situation && HasGoal(situation->Owner());
}

void Patience::TryAgain()
{
    constexpr float BeforeStory = 25, BeforeMistake = 60; // metres
    if (!PlayerCar() || IsAtGoal()) return;
    LevelController& level = *LevelController::Instance();
    const auto* situation = zone ? zone->GetInParents<OwnSign>() : nullptr;
    if (const Object* story = situation ? situation->Owner().Find("Comes") : nullptr)
    {
        if (level.PutBack(story->Position(), back > 0 ? back : BeforeStory)) SetUpAgain();
        return;
    }
    if (!level.PutBack(PlayerCar()->Position(), back > 0 ? back : BeforeMistake)) return;
    SetUpAgain();
    if (broken == judge::Rule::RollingBack) MainParker::AskAgain(); // where else would one set off?
    if (!zone) return;
    // Some judge once, and go.
    zone->SetActive(true);
    if (zone->Parent()) zone->Parent()->SetActive(true);
    if (situation)
        for (auto* praise : situation->Owner().GetAllInChildren<RoadsignFollowDetect>(true))
            praise->isRoadSignFollowed = true;
    if (auto* line = zone->Get<KeepOut>()) line->JudgeAnew();
    if (auto* light = zone->Get<TrafficSignalTrigger>()) light->TriggerStartTime = -1000;
}

void Patience::SetUpAgain()
{
    // In a place that he doesn't expect, the player is told what to do there, and not what else was wrong.
    if (const auto hud = DrivingHud::Instance())
    {
        hud->HideNotices();
        hud->ShowNotificationPanel(Mood::Calm, Notice::Plain(told).Important());
    }
    for (auto& [thing, spare] : std::exchange(kept, {}))
    {
        if (about == thing) about = spare;
        spare->name = thing->name;
        thing->Destroy();
        spare->SetActive(!HasBegun(*spare) && !IsJustBehind(*spare));
    }
    BringLeader();
}

// It begins anew where it is switched on.
void Patience::BringLeader()
{
    constexpr float Ahead = 35; // metres
    const city::RoadGraph* roads = city::RoadGraph::Current();
    if (!leader || !roads) return;
    const Object& car = *PlayerCar();
    const city::LanePlace place = roads->Ahead(roads->NearestLane(car.Position(), car.Forward()), Ahead);
    leader->SetActive(false);
    leader->SetPlace(roads->PositionOf(place), LookRotation(roads->WayOf(place)));
    leader->SetActive(true);
    HoldLeader(true);
}

void Patience::Lose() { LevelController::Instance()->LoseTheGame(); }

void ForgivesOnce::OnCreate()
{
    const auto* lesson = FindComponent<Patience>();
    Owner().SetActive(lesson && !lesson->IsExaminer() && lesson->mistakes == 2);
    auto* text = Get<LocaliseText>();
    if (text && !extremeKey.empty() && KRVGameConstants::gameMode == GameMode::Extreme) text->Key = extremeKey;
}
