#include "ui/freedrive/ride_ticket.h"

#include "engine/core/field_types.h"
#include "engine/ui/group.h"
#include "freedrive/rides/free_drive_reward.h"
#include "freedrive/rides/mission_manager.h"
#include "rules/collectible_text.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(RideTicket, goal, fare)
SCENE_NEEDS(RideTicket, goal, fare)

void RideTicket::OnFrame()
{
    const auto rides = MissionManager::Instance();
    const auto level = LevelController::Instance();
    const bool isAboard =
        level && rides && rides->IsMissionActive() && rides->GetMission()->CurrentState() != MissionState::Init;
    Get<engine::Group>()->SetShown(isAboard);
    if (!isAboard) return void(pays = 0);
    if (const std::string& key = rides->GetMission()->EndPointName; goal->Key != key)
    {
        goal->Key = key;
        goal->Localise();
    }
    const int before = std::exchange(pays, FareNow());
    if (pays == before) return;
    fare->SetText(fmt::format("{} <sprite=UI/Icons/Coin>", pays));
    const auto text = CollectibleText::Instance();
    if (text && pays < before && level->currentDamage > 0) text->PlayCostAnimation(before - pays);
}
