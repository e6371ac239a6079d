#include "vehicle/driving/crash_sounds.h"

#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "framework/game/game_manager.h"

SCENE_FIELDS(CrashSounds, soft, hard, metal, glass, hardSpeed, glassSpeed)
SCENE_NEEDS(CrashSounds, soft, hard)

namespace
{
constexpr float Gentle = 1;   // metres per second that make no sound
constexpr float Pause = 0.3f; // seconds: one crash has several contacts
}

void CrashSounds::OnCollisionEnter(const Collision& collision)
{
    float speed = 0;
    for (const ContactPoint& point : collision.points)
        speed = std::max(speed, std::abs(glm::dot(collision.relativeVelocity, point.normal)));
    const double now = time::Now();
    if (speed < Gentle || now < lastTime + Pause) return;
    lastTime = now;
    framework::GameManager* game = framework::GameManager::Instance();
    if (!game) return;
    const Object& other = collision.OtherObject();
    const bool isCar = metal && (other.HasTag("ai") || other.HasTag("Car"));
    game->PlayEffect(speed < hardSpeed ? soft : isCar ? metal : hard, 0.9f, 1.1f);
    if (glass && speed > glassSpeed) game->PlayEffect(glass, 0.9f, 1.1f);
}
