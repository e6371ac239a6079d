#include "engine/render/light.h"

#include "engine/render/atmosphere.h"
#include "engine/render/running.h"

namespace engine
{

SCENE_FIELDS(Light, kind, color, intensity, range, angle, onlyAtNight, halo, beam)
SCENE_FIELDS(Daylight, hour, direction, cloudiness, fog, fogColor, fogDistance)
SCENE_OPERATIONS(Daylight, SetHour)
SCENE_FIELDS(WetGround, wetness, isPolished)
SCENE_FIELDS(SnowCover)

void Light::OnEnable() { Running<Light>::Add(*this); }
void Light::OnDisable() { Running<Light>::Remove(*this); }

void Daylight::OnEnable() { Running<Daylight>::Add(*this); }
void Daylight::OnDisable() { Running<Daylight>::Remove(*this); }

Daylight* Daylight::Current()
{
    auto& all = Running<Daylight>::All();
    return all.empty() ? nullptr : all.back();
}

bool Daylight::IsNight() { return Atmosphere::Of(Current()).night > 0.5f; }

void WetGround::OnEnable() { Running<WetGround>::Add(*this); }
void WetGround::OnDisable() { Running<WetGround>::Remove(*this); }

float WetGround::Current()
{
    float most = 0;
    for (const WetGround* each : Running<WetGround>::All()) most = std::max(most, each->wetness);
    return Clamp01(most);
}

bool WetGround::IsPolished() { return std::ranges::any_of(Running<WetGround>::All(), &WetGround::isPolished); }

void SnowCover::OnEnable() { Running<SnowCover>::Add(*this); }
void SnowCover::OnDisable() { Running<SnowCover>::Remove(*this); }
bool SnowCover::IsThere() { return !Running<SnowCover>::All().empty(); }

}
