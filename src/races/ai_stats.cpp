#include "races/ai_stats.h"

#include "core/state/neighbours.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/render/camera.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/global_localisation.h"
#include "races/ai_player.h"
#include "races/multiplayer_level.h"
#include "races/opponent_driver.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(AIStats, CarName, MaxHealth, AITextPrefab, YOffset, alphaColor)
SCENE_OPERATIONS(AIStats, SetCurrentHealth, ReduceTextAlpha)

[[maybe_unused]] static const bool answers = (
    KRVGameConstants::neighbours.CarOfOpponent =
        [](const Object& prefab) {
            const auto* stats = prefab.Get<AIStats>();
            return stats ? stats->CarName : std::string();
        },
    true);

void AIStats::OnCreate()
{
    Newest::OnCreate();
    myCar = Get<OpponentDriver>();
    const auto* race = dynamic_cast<MultiplayerLevel*>(framework::SelectedOf<Level>());
    if (race) MaxHealth = race->AIHealth;
    SetCurrentHealth(MaxHealth);
}

void AIStats::SetCurrentHealth(int health)
{
    currentHealth = std::max(health, 0);
    if (currentHealth > 0 || !myCar) return;
    myCar->canStop = true;
    myCar->StopDriving();
}

void AIStats::OnStart()
{
    if (!AITextPrefab) return;
    label = Instantiate(*AITextPrefab, &Owner());
    label->SetLocalPosition(Up * YOffset);
    size = label->LocalScale();
    AIText = label->GetInChildren<Text>();
    if (!AIText) return;
    const AIPlayer* rival = KRVGameConstants::currentAIPlayer;
    AIText->SetText(rival ? rival->Name() : GlobalLocalisation::GetTextOrKey("INSTRUCTOR"));
    CallLater("ReduceTextAlpha", 7);
}

void AIStats::OnLateFrame()
{
    constexpr float Readable = 18; // metres; from farther away it is as large as from there
    const Camera* camera = Camera::Main();
    if (!label || !camera) return;
    const Object& eye = camera->Owner();
    label->SetRotation(eye.Rotation());
    label->SetLocalScale(size * std::max(glm::distance(eye.Position(), label->Position()) / Readable, 1.0f));
}

void AIStats::ReduceTextAlpha()
{
    if (AIText) AIText->color = alphaColor;
}
