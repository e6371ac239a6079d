#include "rules/zones/keep_out.h"

#include "core/state/progress.h"
#include "rules/player_car.h"
#include "vehicle/driving/custom_player_controller.h"

SCENE_FIELDS(KeepOut, rule, message, sign, judgesAgain, broken)
SCENE_FIELDS(Entry, isForOncoming)
SCENE_FIELDS(Excuse)

void KeepOut::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || isInEntry || hasJudged) return;
    for (Excuse* excuse : Owner().GetAll<Excuse>())
        if (excuse->IsEnabled() && excuse->Holds(*CarOf(other))) return;
    Judge();
}

void KeepOut::Judge()
{
    hasJudged = !judgesAgain;
    if (LevelController::Instance()) Break();
}

void KeepOut::Break()
{
    if (!drive::IsFree())
    {
        const Notice said = Notice::Of(message);
        broken(); // which may change the words for the next time
        judge::Blame(rule, said, &Owner(), nullptr, sign);
    }
    judge::LoseIfHealthIsGone();
    if (auto* health = PlayerCar() ? PlayerCar()->Get<CustomPlayerController>() : nullptr) health->noDamage = true;
}

KeepOut* Entry::Zone() const { return Owner().Parent() ? Owner().Parent()->Get<KeepOut>() : nullptr; }

void Entry::OnTriggerEnter(Collider& other)
{
    KeepOut* zone = IsPlayerCar(other) ? Zone() : nullptr;
    if (zone && !(isForOncoming && ComesForward(zone->Owner()))) zone->isInEntry = true;
}

void Entry::OnTriggerExit(Collider& other)
{
    if (KeepOut* zone = IsPlayerCar(other) ? Zone() : nullptr) zone->isInEntry = false;
}
