#include "engine/render/lamp_grid.h"

#include "engine/render/color_space.h"
#include "engine/render/light.h"
#include "engine/render/running.h"

namespace engine
{

void LampGrid::Collect(Vector3 center, bool night)
{
    lamps.clear();
    for (const Light* light : Running<Light>::All())
    {
        if (!light->IsLit(night) || light->intensity <= 0) continue;
        Lamp lamp{light->Owner().Position(), light->range, ToLight(light->color) * light->intensity, Vector4(0)};
        if (glm::distance(lamp.place, center) > Side * CellSize / 2 + lamp.range) continue;
        // A surface gets light where -dot(way to the lamp, cone) * cone.w + light.w is above 0, all of it
        // above 1.
        lamp.light.w = 1;
        if (light->kind != Light::Kind::Point)
        {
            const bool isFlat = light->kind == Light::Kind::Headlamps; // the shader knows them by a cone below 0
            const float edge = std::cos(glm::radians(light->angle) / 2), inside = Lerp(edge, 1, isFlat ? 1 : 0.9f);
            const float steep = 1 / std::max(inside - edge, 0.0001f);
            lamp.cone = Vector4(light->Owner().Forward(), isFlat ? -steep : steep);
            lamp.light.w = -edge * steep;
        }
        lamps.push_back(lamp);
    }
    std::ranges::sort(lamps, {}, [&](const Lamp& lamp) { return glm::distance(lamp.place, center) - lamp.range; });
    if (lamps.size() > Most) lamps.resize(Most);
}

// What it brings to the brightest point of a cell, roughly; 0 too where all of the cell lies behind a beam.
float LampGrid::BrightnessOf(const Lamp& lamp, Vector2 low)
{
    const Vector2 place(lamp.place.x, lamp.place.z), ahead(lamp.cone.x, lamp.cone.z);
    const float edge = lamp.cone.w != 0 ? -lamp.light.w / std::abs(lamp.cone.w) : 0; // the cosine of half its angle
    const Vector2 front = low + CellSize * Vector2(ahead.x > 0, ahead.y > 0);
    if (std::abs(lamp.cone.y) < edge && glm::dot(front - place, ahead) < 0) return 0;
    const Vector2 way = glm::clamp(place, low, low + CellSize) - place;
    const float near = glm::dot(way, way) / (lamp.range * lamp.range); // fades as on the surfaces
    if (near >= 1) return 0;
    return std::max({lamp.light.r, lamp.light.g, lamp.light.b}) * (1 - near * near) * (1 - near * near) /
           (1 + 12 * near);
}

void LampGrid::Update(Vector3 eye, Vector3 forward, bool night, int mostInACell)
{
    const Vector3 center = eye + Normalized({forward.x, 0, forward.z}) * (Side * CellSize * 0.3f);
    Collect(eye, night);
    corner = glm::floor(Vector2(center.x, center.z) / CellSize - Side / 2.0f) * CellSize;

    lists.resize(Side * Side);
    for (auto& list : lists) list.clear();
    for (size_t i = 0; i < lamps.size(); ++i)
    {
        const Vector2 place = (Vector2(lamps[i].place.x, lamps[i].place.z) - corner) / CellSize;
        const float range = lamps[i].range / CellSize;
        const glm::ivec2 low = glm::max(glm::ivec2(glm::floor(place - range)), 0);
        const glm::ivec2 high = glm::min(glm::ivec2(glm::floor(place + range)), Side - 1);
        for (int z = low.y; z <= high.y; ++z)
            for (int x = low.x; x <= high.x; ++x)
                if (const float light = BrightnessOf(lamps[i], corner + CellSize * Vector2(x, z)); light > 0)
                    lists[z * Side + x].emplace_back(light, static_cast<uint32_t>(i));
    }
    // The brightest stay. Else each indicator that flashes near by would put out a street lamp.
    for (auto& list : lists)
        if (std::ssize(list) > mostInACell)
        {
            std::ranges::sort(list, std::greater());
            list.resize(mostInACell);
        }
    std::vector<uint32_t> cells(Side * Side);
    for (size_t i = 0; i < lists.size(); ++i)
    {
        cells[i] = static_cast<uint32_t>(cells.size() << 8 | lists[i].size());
        for (const auto& [light, lamp] : lists[i]) cells.push_back(lamp);
    }
    Send(std::move(cells));
}

void LampGrid::Send(std::vector<uint32_t> cells)
{
    std::vector<Vector4> data;
    for (const Lamp& lamp : lamps)
    {
        data.push_back({lamp.place, 1 / (lamp.range * lamp.range)});
        data.push_back(lamp.light);
        data.push_back(lamp.cone);
    }
    data.resize(std::max<size_t>(data.size(), 3));
    gl::SendToTexture(lampData, lampTexture, GL_RGBA32F, data.data(), data.size() * sizeof(Vector4));
    gl::SendToTexture(cellData, cellTexture, GL_R32UI, cells.data(), cells.size() * sizeof(uint32_t));
}

void LampGrid::Bind(int lampUnit, int cellUnit) const
{
    glActiveTexture(GL_TEXTURE0 + lampUnit);
    glBindTexture(GL_TEXTURE_BUFFER, lampTexture);
    glActiveTexture(GL_TEXTURE0 + cellUnit);
    glBindTexture(GL_TEXTURE_BUFFER, cellTexture);
}

Vector4 LampGrid::Layout() const { return lamps.empty() ? Vector4(0) : Vector4(corner, 1 / CellSize, Side); }

}
