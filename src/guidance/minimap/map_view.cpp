#include "guidance/minimap/map_view.h"

#include "city/city.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/core/workers.h"
#include "engine/ui/box.h"
#include "engine/ui/painter.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/minimap/city_picture.h"

#include <algorithm>

SCENE_FIELDS(MapView, middle, heading, across, radius, carColor)

namespace
{

Vector2 Turned(Vector2 point, float degrees)
{
    const float angle = glm::radians(degrees), sine = std::sin(angle), cosine = std::cos(angle);
    return {point.x * cosine - point.y * sine, point.x * sine + point.y * cosine};
}

// Counter-clockwise.
std::vector<Vector2> OutlineOf(const Rect& area, float radius)
{
    constexpr int Steps = 8; // of a corner
    radius = std::min({radius, area.width / 2, area.height / 2});
    const Vector2 half = area.Size() / 2.0f - radius;
    std::vector<Vector2> outline;
    for (int i = 0; i < 4 * (Steps + 1); ++i)
    {
        const int corner = i / (Steps + 1);
        const Vector2 side(corner == 0 || corner == 3 ? 1 : -1, corner < 2 ? 1 : -1);
        const float angle =
            glm::half_pi<float>() * (static_cast<float>(corner) + static_cast<float>(i % (Steps + 1)) / Steps);
        outline.push_back(area.Center() + side * half + Vector2(std::cos(angle), std::sin(angle)) * radius);
    }
    return outline;
}

}

void MapView::OnStart()
{
    const auto* city = FindComponent<city::City>();
    if (!city || !city->map) return;
    for (const city::Lane& lane : city->map->roads.lanes)
        for (const Vector3& point : lane.line.Points())
            low = glm::min(low, city::Flat(point)), high = glm::max(high, city::Flat(point));
    static std::weak_ptr<Drawing> latest;
    drawing = latest.lock();
    if (drawing && drawing->city == city->map.Get()) return;
    latest = drawing = std::make_shared<Drawing>(city->map.Get());
    Paint(false);
}

void MapView::GetBright()
{
    if (drawing && !std::exchange(drawing->getsBright, true)) Paint(true);
}

// In the background. The map stays loaded until the picture is there, since its own reference waits for it.
void MapView::Paint(bool bright) const
{
    const auto* city = FindComponent<city::City>();
    if (!city || !city->map) return;
    RunInBackground([plan = city->map.Get(), bright] { return city_picture::Draw(*plan, bright); },
                    [to = drawing, map = city->map, bright](std::unique_ptr<Texture> drawn) {
                        (bright ? to->bright : to->picture) = std::move(drawn);
                    });
}

void MapView::Follow(const Object& car)
{
    constexpr float Turning = 5;  // share of the difference, in a second
    constexpr float Ahead = 0.2f; // of its height, by which one sees farther ahead than back
    const float to = glm::degrees(std::atan2(car.Forward().x, car.Forward().z));
    heading = LerpAngle(heading, to, 1 - std::exp(-Turning * time::Delta()));
    const float angle = glm::radians(heading);
    middle = city::Flat(car.Position()) + Vector2(std::sin(angle), std::cos(angle)) * (across * Ahead);
}

void MapView::ShowAll(const Rect& room)
{
    constexpr float Margin = 40; // metres
    heading = 0;
    const Vector2 size = high - low + 2 * Margin;
    const float metres = std::max(size.x / room.width, size.y / room.height); // for a unit
    middle = (low + high) / 2.0f + (Area().Center() - room.Center()) * metres;
    across = Area().height * metres;
}

Rect MapView::Area() const { return Get<Box>()->Area(); }

Vector2 MapView::ToMap(Vector3 place) const
{
    const Rect area = Area();
    return area.Center() + Turned(Vector2(place.x, place.z) - middle, heading) * (area.height / across);
}

Vector3 MapView::ToWorld(Vector2 point) const
{
    const Rect area = Area();
    const Vector2 place = middle + Turned(point - area.Center(), -heading) * (across / area.height);
    return {place.x, 0, place.y};
}

Vector2 MapView::Inside(Vector2 point, float margin) const
{
    const Rect area = Area();
    const Vector2 half = area.Size() / 2.0f - margin, from = point - area.Center();
    const float corner = std::max(std::min({radius, area.width / 2, area.height / 2}) - margin, 0.0f);
    const Vector2 core = half - corner, kept = glm::clamp(from, -core, core), beyond = from - kept;
    const float far = glm::length(beyond);
    return area.Center() + kept + (far > corner ? beyond * (corner / far) : beyond);
}

void MapView::Draw(Painter& painter, const Rect& area)
{
    if (!HasMap()) return;
    const std::vector<Vector2> outline = OutlineOf(area, radius);
    std::vector<DrawPoint> points;
    std::vector<uint32_t> order;
    for (const Vector2& point : outline)
    {
        const Vector3 place = ToWorld(point);
        points.push_back(
            {point, color,
             Vector2(place.x + city_picture::Half, city_picture::Half - place.z) / (2 * city_picture::Half)});
        if (points.size() > 2)
            for (const size_t corner : {size_t(0), points.size() - 2, points.size() - 1})
                order.push_back(static_cast<uint32_t>(corner));
    }
    painter.Add(points, order, (isBright && drawing->bright ? drawing->bright : drawing->picture).get());
    painter.Flush();

    const auto& guide = DynamicArrowManager::instance;
    const LineRenderer* route = guide ? guide->MinimapLine() : nullptr;
    const auto around = painter.branch.edges;
    for (size_t i = 0; i < outline.size(); ++i)
    {
        const Vector2 from = outline[i], way = outline[(i + 1) % outline.size()] - from;
        if (glm::dot(way, way) > 0.01f) painter.AddEdge(from, Vector2(-way.y, way.x));
    }
    if (route && route->points.size() > 1) DrawRoute(painter, *route);
    if (!isBright) DrawCars(painter);
    painter.Flush();
    painter.branch.edges = around;
}

void MapView::DrawCars(Painter& painter) const
{
    constexpr float Length = 10, Width = 6; // units: larger than life
    std::vector<DrawPoint> points;
    std::vector<uint32_t> order;
    for (const Car& car : cars)
    {
        const Vector2 at = ToMap(car.place), way = ToMap(car.place + car.way) - at;
        if (glm::distance(Inside(at, 0), at) > Length || glm::dot(way, way) == 0) continue;
        const Vector2 ahead = glm::normalize(way) * (Length / 2), aside = Vector2(-ahead.y, ahead.x) * (Width / Length);
        const auto first = static_cast<uint32_t>(points.size());
        for (const Vector2& corner : {ahead + aside, ahead - aside, -ahead - aside, -ahead + aside})
            points.push_back({at + corner, carColor});
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) order.push_back(first + corner);
    }
    painter.Add(points, order);
}

// A ribbon with soft edges. Most of a long way lies outside, and is left out.
void MapView::DrawRoute(Painter& painter, const LineRenderer& line) const
{
    constexpr float Margin = 40; // units, longer than a piece of the line
    const Vector2 middleOfArea = Area().Center();
    const float reach = glm::length(Area().Size()) / 2 + Margin, soft = painter.PixelSize(), half = line.width / 2;
    std::vector<DrawPoint> points;
    std::vector<uint32_t> order;
    bool isJoined = false;
    Vector2 last(std::numeric_limits<float>::max());
    for (size_t i = 0; i < line.points.size(); ++i)
    {
        const bool isEnd = i + 1 == line.points.size();
        const Vector2 at = ToMap(line.points[i]);
        if (!isEnd && glm::distance(at, last) < half) continue; // seen from far above, they lie close together
        last = at;
        if (std::exchange(isJoined, glm::distance(at, middleOfArea) < reach) && isJoined)
        {
            const auto next = static_cast<uint32_t>(points.size());
            for (uint32_t strip = next - 4; strip < next - 1; ++strip)
                for (const uint32_t corner : {strip, strip + 1, strip + 5, strip, strip + 5, strip + 4})
                    order.push_back(corner);
        }
        if (!isJoined) continue;
        const Vector2 way = ToMap(line.points[isEnd ? i : i + 1]) - ToMap(line.points[i == 0 ? 0 : i - 1]);
        const Vector2 aside = glm::dot(way, way) > 0 ? glm::normalize(Vector2(-way.y, way.x)) : Vector2(0);
        for (const float side : {-half - soft, -half, half, half + soft})
            points.push_back({at + aside * side, line.color.WithAlpha(std::abs(side) > half ? 0 : line.color.a)});
    }
    painter.Add(points, order);
}

bool MapView::Describe(Fingerprint& print) const
{
    print.Add(color, middle, heading, across, radius, HasMap(), isBright, drawing && drawing->bright);
    const auto& guide = DynamicArrowManager::instance;
    if (const LineRenderer* route = guide ? guide->MinimapLine() : nullptr)
        for (const Vector3& point : route->points) print.Add(point);
    for (const Car& car : cars) print.Add(car.place, car.way);
    return true;
}
