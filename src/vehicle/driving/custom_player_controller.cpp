#include "vehicle/driving/custom_player_controller.h"

#include "core/open_screens.h"
#include "core/state/drive_result.h"
#include "core/state/game_constants.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/settings.h"
#include "engine/app/app.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "framework/game/game_manager.h"
#include "vehicle/characters/dazed.h"
#include "vehicle/controls/way_back.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(CustomPlayerController, SpeedReduction)
SCENE_OPERATIONS(CustomPlayerController, Collide, CanTakeDamage)

namespace
{

// Seconds.
constexpr float SameCrash = 0.7f;    // further contacts belong to it
constexpr float SameThing = 3;       // so do gentle ones with the same thing
constexpr float Recovery = 1;        // after a hit that cost health
constexpr float RecoveryRevived = 3; // after a revival
constexpr int NoticeTime = 5;

// Metres per second at most.
constexpr float Swaying = 0.5f;
constexpr float WalkingPace = 2;

constexpr int SlowLessons = 4; // the first ones, with a slower car

// A drive without goals is no lesson, whichever one is selected.
bool SparesNewcomers(int count)
{
    const auto drive = LevelController::Instance();
    return drive && drive->numberOfParkings > 0 && KRVGameConstants::IsInFirstLessons(count);
}

bool IsFaster(const Collision& collision, float speed) // towards the other, in metres per second
{
    return std::ranges::any_of(collision.points, [&](const ContactPoint& point) {
        return std::abs(glm::dot(collision.relativeVelocity, point.normal)) > speed;
    });
}

// Into a wall, a tree or a lamp post.
bool IsHardCrash(const Collision& collision)
{
    constexpr float Hard = 12; // metres per second: as fast as a careful drive through the town
    return !collision.body && IsFaster(collision, Hard);
}

// Somebody has walked into the car, or is only touched by it.
bool IsBrushed(const Collision& collision)
{
    return collision.other->Owner().HasTag("Pedestrian") && !IsFaster(collision, WalkingPace);
}

// A bumper against a post, or against a car that stands.
bool IsNudge(const Collision& collision)
{
    const bool stands = !collision.body || glm::length(collision.body->Velocity()) < WalkingPace;
    return stands && glm::length(collision.relativeVelocity) < WalkingPace;
}

}

void CustomPlayerController::OnStart()
{
    myVehicle = Get<VehicleControl>();
    if (SparesNewcomers(SlowLessons)) myVehicle->carSetting.LimitForwardSpeed *= SpeedReduction;
    msg1 = Notice::InCapitals(LocalisableText::CreateLocalised("Damage.Text1"));
    msg2 = Notice::InCapitals(LocalisableText::CreateLocalised("Damage.Text2"));
}

// Whoever steps on the gas in front of a wall doesn't get on, also in several short attempts. Whoever keeps a foot on the brake
// after a crash means to back off; at a stop line it does no harm.
void CustomPlayerController::TellHowToReverse()
{
    constexpr float Recent = 10, Patience = 1.5f, Again = 4.6f, Still = 1; // seconds; as the speedometer shows it
    const double now = time::Now();
    if (myVehicle->speed > Still || now - touchedAt > SameThing)
        pushedFor = 0;
    else if (myVehicle->accelFwd > 0)
        pushedFor += time::Delta();
    const bool isRead = now - toldAt < Again; // still on the screen
    if (pushedFor > Patience && myVehicle->accelFwd > 0 && !isRead)
    {
        toldAt = now;
        const Notice notice = WithWayBack(LocalisableText::CreateLocalised("Rules.NoWay"));
        return Say(Mood::Calm, notice.While(this, [this] { return time::Now() - touchedAt < SameThing; }));
    }
    if (!myVehicle->IsHeldByBrake()) brakesSince = now;
    if (now - brakesSince < Patience || now - crashedAt > Recent || toldAfter == crashedAt) return;
    toldAfter = crashedAt;
    if (IsWayBackShown(*myVehicle)) return;
    Say(Mood::Calm, Notice::Of("Rules.Reverse").While(this, [this] { return myVehicle->speed <= Still; }));
}

// For developers: O drives to the goal.
void CustomPlayerController::OnFrame()
{
    TellHowToReverse();
    if (!app::IsDevelopmentEditor() || !input::WasKeyPressed("O")) return;
    const auto level = LevelController::Instance();
    if (level && level->currentParkingspot) Owner().SetPosition(level->currentParkingspot->Position());
}

Routine CustomPlayerController::ActivateCollisionDelay()
{
    co_await Seconds(RecoveryRevived);
    readyToCollide = canTakeDamage = true;
}

bool CustomPlayerController::IsGround(const Collision& collision) const
{
    const Object& other = collision.other->Owner();
    const auto isOther = [&](const HitGround& ground) { return other.HasTag(ground.tag); };
    return std::ranges::any_of(myVehicle->carSetting.hitGround, isOther);
}

void CustomPlayerController::OnCollisionStay(const Collision& collision)
{
    if (IsGround(collision)) return;
    touchedAt = time::Now();
    touched = collision.other->Owner();
}

void CustomPlayerController::OnFixedStep() { velocity = Get<RigidBody>()->Velocity(); }

// By another car, say, which may push it on for a moment, into a third one. On the rails nobody stands rightly.
bool CustomPlayerController::IsHitStanding(const Collision& collision)
{
    constexpr float Still = 0.3f;  // metres per second
    constexpr double Pushed = 1.5; // seconds
    if (collision.other->Owner().HasTag("Trains")) return false;
    const bool stands = glm::length(velocity) < Still;
    if (stands && collision.body) pushedAt = time::Now(); // a wall pushes nobody
    return stands || time::Now() - pushedAt < Pushed;
}

void CustomPlayerController::OnCollisionEnter(const Collision& collision)
{
    if (IsGround(collision) || IsBrushed(collision)) return; // a kerb is no crash
    // A car that leans against a wall sways, and one that gets away from a thing scrapes along it: they touch it again.
    const double since = time::Now() - touchedAt;
    const bool isSame = touched.Get() == &collision.other->Owner() && since < SameThing;
    if (isSame && since < SameCrash && !IsHardCrash(collision)) return; // they haven't parted yet
    const float gentle = isSame ? WalkingPace : since < SameCrash ? Swaying : 0;
    if (glm::length(collision.relativeVelocity) < gentle) return;
    myVehicle->CarCrashed();
    if (IsHitStanding(collision)) return;
    crashedAt = time::Now();
    deed = 0;
    if (canTakeDamage) crashed(collision);
    const auto level = LevelController::Instance();
    if (!level || level->currentGameState != AllGameStates::INGAME) return;
    if (SparesNewcomers(KRVGameConstants::FirstLessons))
    {
        if (HitSomebody(collision, *level) || IsHardCrash(collision)) level->LoseTheGame();
        return;
    }
    level->ignoredRule = false;
    if (OpenScreens::Has(GameScreen::SafePopup) || !canTakeDamage) return;

    canTakeDamage = false;
    if (readyToCollide) LoseHealth(collision, *level);
    if (level->currentDamage > 0) CallLater("CanTakeDamage", SameCrash);
}

// People and trains end the drive, whatever the health.
bool CustomPlayerController::HitSomebody(const Collision& collision, const LevelController& level)
{
    struct Victim
    {
        const char* tag;
        int above; // how far up the object stands that disappears
        Loss loss;
    };
    constexpr Victim victims[] = {
        {"Pedestrian", 0, Loss::Pedestrian}, {"Pedestrian_mobile", 2, Loss::Pedestrian}, {"Trains", 2, Loss::Train}};
    Object* other = &collision.other->Owner();
    const auto victim = std::ranges::find_if(victims, [&](const Victim& one) { return other->HasTag(one.tag); });
    if (victim == std::end(victims)) return false;
    for (int i = 0; i < victim->above && other->Parent(); ++i) other = other->Parent();
    other->SetActive(false);
    Dazed::SitDown(*other, Owner());
    drive::LostBy(victim->loss);
    if (level.currentParkingNumber < 1) return true;
    myVehicle->myRigidbody->SetVelocity({});
    myVehicle->myRigidbody->SetAngularVelocity({});
    return true;
}

void CustomPlayerController::LoseHealth(const Collision& collision, LevelController& level)
{
    if (HitSomebody(collision, level))
        level.currentDamage = 1, noDamage = false; // which this one takes
    else if (IsNudge(collision))
        return;
    const bool sparesEverySecond = KRVGameConstants::IsInGameDoubleDamageOn == 1;
    if (sparesEverySecond && noDamage)
    {
        if (level.currentDamage == 1) Warn(msg2);
        noDamage = false;
        return;
    }

    const int health = --level.currentDamage;
    drive::Dented();
    ++GameConstants::citydamage;
    level.notificationTime = NoticeTime;
    noDamage = true;
    if (health == level.maxDamage - 1 || health == 2) Warn(msg1);
    if (health == 1 && !sparesEverySecond) Warn(msg2);
    if (const auto hud = DrivingHud::Instance()) hud->UpdateDamage();
    if (health <= 0 && !GameConstants::isReviveOn) level.currentGameState = AllGameStates::GAMELOSE;

    readyToCollide = false;
    CallLater("Collide", Recovery);
    if (collision.other->Owner().HasTag("ai")) level.gotHitwithAi = true;
}

void CustomPlayerController::Warn(const Notice& notice)
{
    toldAt = time::Now();
    Say(Mood::Stern, notice.AtOnce().About(deed));
}

void CustomPlayerController::Say(Mood mood, const Notice& notice)
{
    if (const auto hud = DrivingHud::Instance()) hud->ShowNotificationPanel(mood, notice);
}
