#include "rules/zones/wrong_side.h"

#include "core/state/progress.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/driving_hud.h"

SCENE_FIELDS(UTurn, isCorrectSide, isWrongSide, instantDeath, msg1, msg2)
SCENE_FIELDS(WrongSide, msg)
SCENE_OPERATIONS(WrongSide, causeDamage)
SCENE_FIELDS(DoubleLine)
SCENE_OPERATIONS(DoubleLine, ResetDamage)

void UTurn::OnTriggerEnter(Collider& other)
{
    const auto level = LevelController::Instance();
    if (!IsPlayerCar(other) || isCorrectSide || isWrongSide || !level) return;
    const int health = level->currentDamage;
    if (health >= 3 || level->maxDamage == 4) judge::Instruct(Mood::Happy, Notice::Of(msg1));
    if (health == 2) judge::Instruct(Mood::Happy, Notice::Of(msg1));
    if (health == 1) judge::Instruct(Mood::Stern, Notice::Of(msg2));
    instantDeath ? judge::LoseAtOnce() : judge::LoseIfHealthIsGone();
}

void WrongSide::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || isMsgShowed) return;
    const float heading = DeltaAngle(Owner().Angles().y, other.Owner().Angles().y);
    if (heading < 0) return;
    isMsgShowed = true;
    judge::Instruct(Mood::Stern, Notice::Of(msg));
}

void WrongSide::causeDamage()
{
    if (const auto level = LevelController::Instance()) --level->currentDamage;
    judge::LoseIfHealthIsGone();
}

void DoubleLine::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || damageDone) return;
    if (const auto hud = DrivingHud::Instance()) hud->UpdateDamage();
    if (drive::IsFree()) return;
    damageDone = true;
    Owner().SetActive(false);
}
