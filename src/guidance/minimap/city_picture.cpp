#include "guidance/minimap/city_picture.h"

#include <algorithm>
#include <ranges>

namespace
{

constexpr float Scale = city_picture::Pixels / (2 * city_picture::Half); // pixels for a metre

struct Tones
{
    Color land, countryside, park, square, site, water, kerb, lane, mainRoad, motorway, rails;
};
constexpr Tones Dark{.land{0.20f, 0.27f, 0.36f},
                     .countryside{0.15f, 0.23f, 0.27f},
                     .park{0.17f, 0.34f, 0.31f},
                     .square{0.29f, 0.36f, 0.45f},
                     .site{0.30f, 0.30f, 0.33f},
                     .water{0.16f, 0.38f, 0.60f},
                     .kerb{0.12f, 0.17f, 0.25f},
                     .lane{0.62f, 0.69f, 0.78f},
                     .mainRoad{0.78f, 0.83f, 0.90f},
                     .motorway{0.87f, 0.79f, 0.62f},
                     .rails{0.42f, 0.48f, 0.57f}};
constexpr Tones Bright{.land{0.89f, 0.93f, 0.86f},
                       .countryside{0.85f, 0.92f, 0.80f},
                       .park{0.71f, 0.87f, 0.66f},
                       .square{0.87f, 0.87f, 0.88f},
                       .site{0.90f, 0.86f, 0.79f},
                       .water{0.58f, 0.80f, 0.95f},
                       .kerb{0.73f, 0.77f, 0.82f},
                       .lane{1, 1, 1},
                       .mainRoad{1, 1, 1},
                       .motorway{1, 0.90f, 0.64f},
                       .rails{0.73f, 0.77f, 0.82f}};

class Painting
{
public:
    explicit Painting(Color ground)
    {
        picture->width = picture->height = city_picture::Pixels;
        picture->repeat = false;
        auto byte = [](float share) { return static_cast<uint8_t>(share * 255 + 0.5f); };
        const uint8_t pixel[] = {byte(ground.r), byte(ground.g), byte(ground.b), 255};
        picture->pixels.resize(static_cast<size_t>(city_picture::Pixels) * city_picture::Pixels * 4);
        for (size_t i = 0; i < picture->pixels.size(); ++i) picture->pixels[i] = pixel[i % 4];
    }

    std::unique_ptr<Texture> picture = std::make_unique<Texture>();

    void Fill(const std::vector<Vector3>& outline, Color color)
    {
        ForEachPixel(
            outline, 0,
            [&](Vector2 at) {
                return city::IsInside(outline, {at.x, 0, at.y}) ? 1.0f : 0.0f;
            },
            color);
    }
    // As wide as twice `half`, with round ends.
    void Stroke(const city::Curve& line, float half, Color color)
    {
        for (size_t i = 0; i + 1 < line.Points().size(); ++i)
        {
            const Vector2 from = city::Flat(line.Points()[i]), way = city::Flat(line.Points()[i + 1]) - from;
            const float length = std::max(glm::dot(way, way), 0.0001f);
            ForEachPixel(
                std::span(line.Points()).subspan(i, 2), half,
                [&](Vector2 at) {
                    const float share = Clamp01(glm::dot(at - from, way) / length);
                    return Clamp01((half - glm::distance(at, from + way * share)) * Scale + 0.5f);
                },
                color);
        }
    }

private:
    // Those around the points: `cover` says how much of each, given its place in the world, takes the colour.
    template <class F>
    void ForEachPixel(std::span<const Vector3> points, float margin, F&& cover, Color color)
    {
        Vector2 low(std::numeric_limits<float>::max()), high(-low);
        for (Vector3 point : points) low = glm::min(low, city::Flat(point)), high = glm::max(high, city::Flat(point));
        auto pixelOf = [](float metres) {
            return Clamp(static_cast<int>((metres + city_picture::Half) * Scale), 0, city_picture::Pixels - 1);
        };
        for (int z = pixelOf(low.y - margin - 1); z <= pixelOf(high.y + margin + 1); ++z)
            for (int x = pixelOf(low.x - margin - 1); x <= pixelOf(high.x + margin + 1); ++x)
            {
                const Vector2 at = (Vector2(x, z) + 0.5f) / Scale - city_picture::Half;
                const float share = cover(at);
                if (share <= 0) continue;
                uint8_t* pixel =
                    &picture
                         ->pixels[(static_cast<size_t>(city_picture::Pixels - 1 - z) * city_picture::Pixels + x) * 4];
                const float channels[] = {color.r, color.g, color.b};
                for (int i = 0; i < 3; ++i)
                    pixel[i] = static_cast<uint8_t>(Lerp(pixel[i], channels[i] * 255, share) + 0.5f);
            }
    }
};

Color ColorOf(const city::Area& area, const Tones& tones)
{
    if (area.surface == city::Surface::Paving && area.style.empty()) return tones.square;
    if (area.surface == city::Surface::Earth) return tones.site;
    if (area.IsField()) return tones.countryside;
    return area.style.empty() ? tones.park : tones.land;
}

}

std::unique_ptr<Texture> city_picture::Draw(const city::CityMap& city, bool isBright)
{
    const Tones& tones = isBright ? Bright : Dark;
    Painting painting(tones.countryside);
    for (const city::Area& area : city.plan.areas | std::views::drop(1)) // the first one lies around them all
        painting.Fill(area.points, ColorOf(area, tones));
    for (const auto& river : city.terrain.Rivers()) painting.Stroke(river.middle, river.width / 2, tones.water);

    // Wider than they are, so that they can be read; the larger roads lie on top.
    constexpr float Wider = 1.5f, Edge = 1.6f; // metres
    const struct
    {
        std::vector<city::StreetKind> kinds;
        Color color;
    } ranks[] = {{{city::StreetKind::Tram}, tones.rails},
                 {{city::StreetKind::Residential, city::StreetKind::OneWay}, tones.lane},
                 {{city::StreetKind::Main}, tones.mainRoad},
                 {{city::StreetKind::Slip, city::StreetKind::Motorway}, tones.motorway}};
    for (const bool isEdge : {true, false})
        for (const auto& [kinds, color] : ranks)
            for (const city::Lane& lane : city.roads.lanes)
                if (std::ranges::count(kinds, city.network.streets[lane.street].kind) > 0)
                    painting.Stroke(lane.line, (lane.isTram ? 1 : lane.width / 2 + Wider) + (isEdge ? Edge : 0),
                                    isEdge ? tones.kerb : color);
    return std::move(painting.picture);
}
