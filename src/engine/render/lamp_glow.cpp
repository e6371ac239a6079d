#include "engine/render/lamp_glow.h"

#include "engine/render/billboards.h"
#include "engine/render/effect.h"
#include "engine/render/light.h"
#include "engine/render/running.h"
#include "engine/render/visibility.h"

namespace engine
{

namespace
{
void AddHalo(Billboards& billboards, const CameraView& view, const Light& light)
{
    const Vector3 place = light.Owner().Position(), toEye = Normalized(view.position - place);
    // A spot dazzles a camera that looks into it.
    const float facing =
        light.kind == Light::Kind::Spot ? Clamp01(glm::dot(light.Owner().Forward(), toEye) * 1.5f + 0.4f) : 1;
    const uint32_t color = PackColor(light.color.WithAlpha(0.55f * facing * light.color.a));
    // Near ones would hang in the view like balloons.
    const float size = std::min(light.halo, glm::distance(view.position, place) * 0.06f) / 2;
    const Vector3 right = view.Right() * size, up = view.Up() * size;
    billboards.AddQuad({place - right - up, {0, 1}, color}, {place + right - up, {1, 1}, color},
                       {place + right + up, {1, 0}, color}, {place - right + up, {0, 0}, color});
}

// Seen from the side: bright at the lamp and along the middle, with soft edges.
void AddBeam(Billboards& billboards, const CameraView& view, const Light& light)
{
    constexpr float Widest = 75; // degrees
    constexpr int Steps = 7;
    const Vector3 place = light.Owner().Position(), along = light.Owner().Forward();
    const Vector3 side = glm::cross(along, Normalized(view.position - place)); // shorter the more it points at the eye
    const float length = light.range * 0.6f, slope = std::tan(glm::radians(std::min(light.angle, Widest) / 2));
    // From below a lamp one sees no beam, only a shine in the sky whose lamp is out of the picture.
    const float near = InverseLerp(12, 30, glm::distance(view.position, place));
    const float strength = light.beam * glm::length(side) * near * light.color.a * 0.6f;
    auto at = [&](int step, float edge) -> BillboardVertex {
        const float away = static_cast<float>(step) / Steps, width = 0.12f + away * length * slope;
        return {place + along * (away * length) + Normalized(side) * (edge * width),
                {0.5f + edge / 2, 0.5f}, // across the middle of a soft dot
                PackColor(light.color.WithAlpha((1 - away) * (1 - away) * strength))};
    };
    for (int step = 0; step < Steps; ++step)
        for (const float edge : {-1.0f, 1.0f})
            billboards.AddQuad(at(step, edge), at(step, 0), at(step + 1, 0), at(step + 1, edge));
}
}

void DrawLampGlow(Billboards& billboards, const CameraView& view, bool night)
{
    constexpr float Farthest = 250, Cabin = 3; // metres; the mirrors and panes of one's own car hide the shine
    std::vector<const Light*> seen;
    for (const Light* light : Running<Light>::All())
        if ((light->halo > 0 || light->beam > 0) && light->IsLit(night) &&
            glm::distance(light->Owner().Position(), view.position) < Farthest &&
            view.Sees(light->Owner().layer, {light->Owner().Position(), Vector3(light->range * 0.6f)}))
            seen.push_back(light);
    billboards.Begin(Cabin, {.texture = &SoftDot(), .additive = true});
    for (const Light* light : seen)
        if (light->beam > 0 && light->kind == Light::Kind::Spot) AddBeam(billboards, view, *light);
    billboards.Begin(Cabin, {.texture = &SoftDot(), .additive = true, .lift = 0.4f});
    for (const Light* light : seen)
        if (light->halo > 0) AddHalo(billboards, view, *light);
}

}
