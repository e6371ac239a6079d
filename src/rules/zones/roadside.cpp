#include "rules/zones/roadside.h"

#include "core/state/remote_values.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/ui/text.h"
#include "framework/game/game_manager.h"
#include "framework/items/level.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/drive/speed.h"

SCENE_FIELDS(RoadsignFollowDetect, isRoadSignFollowed, NotificationMessage, isStrict, most)
SCENE_OPERATIONS(RoadsignFollowDetect, RoadSignNotFollowed)
SCENE_FIELDS(AssignRoadSignName, signIndex)

void RoadsignFollowDetect::OnEnable()
{
    begun = time::Now();
    slowest = std::numeric_limits<float>::infinity();
}

void RoadsignFollowDetect::OnFixedStep() { slowest = std::min(slowest, PlayerVelocity() * ShownSpeed(1)); }

void RoadsignFollowDetect::OnTriggerExit(Collider& other)
{
    if (!IsPlayerCar(other) || !isRoadSignFollowed || !ComesForward(Owner())) return;
    if (most > 0 && slowest > static_cast<float>(most)) return;
    if (isStrict && judge::HasErred(static_cast<float>(time::Now() - begun))) return;
    judge::Reward(0, KRVGameConstants::RoadSignsPoints, Notice::InCapitals(NotificationMessage));
    Owner().SetActive(false);
}

void AssignRoadSignName::OnStart()
{
    Show();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &AssignRoadSignName::Show);
}

void AssignRoadSignName::Show() const
{
    const auto game = GameManager::Instance();
    const Level* level = game && game->Levels ? game->Levels->Selected() : nullptr;
    if (level && signIndex >= 0 && signIndex < std::ssize(level->signNames))
        Ref(Get<Text>())
            ->SetText(text::ToUpper(level->signNames[signIndex].GetValue(), GlobalLocalisation::LanguageCode()));
}
