#include "engine/ui/particle_image.h"

#include "engine/render/particle_emitter.h"
#include "engine/ui/painter.h"

namespace engine
{

SCENE_FIELDS(ParticleImage)

void ParticleImage::OnCreate()
{
    if (ParticleEmitter* emitter = Get<ParticleEmitter>()) emitter->local = emitter->onCanvas = true;
}

void ParticleImage::Draw(Painter& painter, const Rect& area)
{
    ParticleEmitter* emitter = Get<ParticleEmitter>();
    if (!emitter) return;
    std::vector<DrawPoint> points;
    std::vector<uint32_t> indices;
    for (const Particle& particle : emitter->Particles())
    {
        const auto first = static_cast<uint32_t>(points.size());
        const Color tint = color * emitter->ColorOf(particle);
        const std::array<Vector3, 4> corners = emitter->Corners(particle, Right, Forward);
        const Vector2 uv[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
        for (int i = 0; i < 4; ++i)
            points.push_back({area.Center() + Vector2(corners[i].x, corners[i].z), tint, uv[i]});
        for (uint32_t i : {0, 1, 2, 0, 2, 3}) indices.push_back(first + i);
    }
    painter.Add(points, indices, emitter->Picture());
}

}
