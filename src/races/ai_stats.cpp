#include "races/ai_stats.h"

#include "core/state/neighbours.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "engine/render/camera.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/global_localisation.h"
#include "races/ai_player.h"
#include "races/multiplayer_level.h"
#include "races/opponent_driver.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(AIStats, CarName, MaxHealth, AITextPrefab, YOffset, alphaColor)
SCENE_OPERATIONS(AIStats, SetCurrentHealth, ReduceTextAlpha)

namespace
{
class OpponentLabels final : public System
{
public:
    void OnFrameDone() override
    {
        if (const auto opponent = AIStats::Instance()) opponent->PlaceLabel();
    }
};
ENGINE_SYSTEM(OpponentLabels, -55) // after the cameras, which a film changes at once, and before the interface
}

static std::string CarOf(const Object& prefab)
{
    const auto* stats = prefab.Get<AIStats>();
    return stats ? stats->CarName : std::string();
}
ANSWERS(CarOfOpponent, CarOf)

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
    size = label->LocalScale();
    AIText = label->GetInChildren<Text>();
    if (!AIText) return;
    board = AIText->Owner().Parent()->Get<Box>();
    const AIPlayer* rival = KRVGameConstants::currentAIPlayer;
    AIText->SetText(rival ? rival->Name() : GlobalLocalisation::GetTextOrKey("INSTRUCTOR"));
    LevelController::raceIntroduced.Add(this, [this] {
        isIntroduced = true;
        CallLater("ReduceTextAlpha", 7);
    });
}

// Above the car, and turned to the camera; where it would be cut by the edge of the picture, it moves in. While the middle of
// the car is out of the picture, it would seem to be another's; at its sides it would lie on the controls.
void AIStats::PlaceLabel()
{
    constexpr float Readable = 18; // metres; from farther away it is as large as from there
    constexpr float HalfCar = 2.5f;
    constexpr float Margin = 1.05f; // times its size
    const Camera* camera = Camera::Main();
    if (!label || !camera) return;
    const Object& eye = camera->Owner();
    const auto fromEye = [&](float above) {
        return glm::conjugate(eye.Rotation()) * (Owner().ToWorld(Up * above) - eye.Position());
    };
    const auto edgeAt = [&](float ahead) {
        const float up = std::tan(glm::radians(camera->fieldOfView) / 2) * ahead;
        return Vector2(up * camera->Aspect(), up);
    };
    const Vector3 middle = fromEye(YOffset / 2);
    Vector3 place = fromEye(YOffset);
    constexpr Vector2 Free(0.7f, 1); // of the picture
    const Vector2 beyond = glm::abs(Vector2(middle)) - edgeAt(middle.z) * Free;
    const bool isSeen = isIntroduced && std::min(middle.z, place.z) > HalfCar && beyond.x < 0 && beyond.y < 0;
    label->SetActive(isSeen);
    if (!isSeen) return;

    const Vector2 edge = edgeAt(place.z);
    const float far = std::max(glm::length(place) / Readable, 1.0f);
    const Vector2 half = (board ? board->Size() : Vector2(1)) * Vector2(size) * (far * Margin / 2);
    const float fits = std::min({1.0f, edge.x / half.x, edge.y / half.y});
    const Vector2 room = edge - half * fits;
    place.x = Clamp(place.x, -room.x, room.x);
    place.y = Clamp(place.y, -room.y, room.y);
    label->SetPlace(eye.Position() + eye.Rotation() * place, eye.Rotation());
    label->SetLocalScale(size * (far * fits));
}

void AIStats::ReduceTextAlpha()
{
    if (AIText) AIText->color = alphaColor;
}
