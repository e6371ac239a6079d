#include "rules/zones/city_rules.h"

#include "city/traffic_light.h"
#include "engine/core/field_types.h"
#include "engine/render/mesh_renderer.h"
#include "rules/zones/traffic_signal.h"

#include <set>

SCENE_FIELDS(CityRules, signal, signs)
SCENE_NEEDS(CityRules, signal)
SCENE_FIELDS(OwnLimit, length, limit)

void CityRules::OnCreate()
{
    Object* things = Owner().Find("../Things");
    if (!things) return; // the city has found another one there, and goes
    std::set<int> ends;  // lanes with a sign on each side, which is one rule
    for (Object* thing : things->Children())
        if (const auto* light = thing->Get<city::TSTrafficLight>())
        {
            if (light->yellow) Place(*thing, *signal); // the others are for people
        }
        else if (const auto* renderer = thing->Get<MeshRenderer>())
        {
            const std::string& picture = renderer->part;
            const auto rule = signs.find(picture);
            const bool isNoEntry = picture == "NoEntry";
            if (isNoEntry && !ends.insert(city::RoadGraph::Current()->NearestLane(thing->Position()).lane).second)
                continue;
            if (picture.starts_with("Speed")) limits.push_back(*thing);
            if (rule != signs.end()) Place(*thing, *rule->second);
        }
}

void CityRules::Place(Object& thing, const Object& rule)
{
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const int number = roads.NearestLane(thing.Position()).lane;
    const city::Lane& lane = roads.lanes[number];
    const float at = lane.stopLine;

    // In the middle of all lanes that lead there.
    int first = number, count = 0;
    while (roads.lanes[first].left != city::None) first = roads.lanes[first].left;
    Vector3 middle{0};
    for (int each = first; each != city::None; each = roads.lanes[each].right, ++count)
        middle += roads.lanes[each].line.At(at / lane.line.Length() * roads.lanes[each].line.Length());
    const Vector3 width(count, 1, 1);

    // What a rule brings along for the driver to see is there already.
    Instantiate(rule, &Owner(), [&](Object& zones) {
        zones.SetPlace(middle / width.x, LookRotation(lane.line.WayAt(at)));
        if (auto* line = zones.GetInChildren<SignalLine>())
        {
            constexpr float Lane = 3.6f; // metres: whoever drives past on the wrong side has seen the light, too
            line->light = thing.Get<city::TSTrafficLight>();
            line->Owner().SetLocalScale(width + Right);
            line->Owner().SetLocalPosition(line->Owner().LocalPosition() - Right * (Lane / 2));
            zones.Find("Light")->SetActive(false);
            return;
        }
        zones.SetLocalScale(width);
        zones.Find("Sign")->SetActive(false);
    });
}

void CityRules::MakeWayForLimit(const city::LanePlace& from, float length)
{
    constexpr float Before = 40, Behind = 5, Step = 4, Beside = 8; // metres
    const city::RoadGraph& roads = *city::RoadGraph::Current();
    const city::LanePlace end = roads.Ahead(from, length + Behind);
    const auto contradicts = [&](const Object& sign) {
        for (float along = -Before; along < length; along += Step)
        {
            const city::LanePlace place = roads.Ahead(from, along);
            if (glm::distance(roads.PositionOf(place), sign.Position()) < Beside &&
                glm::dot(roads.WayOf(place), sign.Forward()) < 0)
                return true;
        }
        return false;
    };
    for (const Ref<Object>& sign : limits)
    {
        if (!sign || !contradicts(*sign)) continue;
        const city::LanePlace old = roads.NearestLane(sign->Position(), -sign->Forward());
        const Quaternion before = LookRotation(roads.WayOf(old)), behind = LookRotation(roads.WayOf(end));
        const Vector3 aside = glm::inverse(before) * (sign->Position() - roads.PositionOf(old));
        sign->SetPlace(roads.PositionOf(end) + behind * Vector3(aside.x, aside.y, 0), behind * AngleAxis(180, Up));
        const city::Lane& lane = roads.lanes[end.lane];
        if (lane.junction != city::None || lane.speedLimit != roads.lanes[old.lane].speedLimit) sign->Destroy();
    }
}

void OwnLimit::OnCreate()
{
    Newest::OnCreate();
    const city::RoadGraph* roads = city::RoadGraph::Current();
    const city::LanePlace here = roads ? roads->NearestLane(Owner().Position(), Owner().Forward()) : city::LanePlace{};
    if (!here) return;
    for (CityRules* rules : FindComponents<CityRules>()) rules->MakeWayForLimit(here, length);
}

int OwnLimit::Here(const Object& car)
{
    for (const auto& own : alive)
        if (own && own->limit > 0 && own->Owner().IsActive() && own->HoldsFor(car)) return own->limit;
    return 0;
}

bool OwnLimit::HoldsFor(const Object& car) const
{
    constexpr float Alike = 0.3f; // the street may bend
    const Vector3 way = car.Position() - Owner().Position();
    return glm::dot(way, Owner().Forward()) > 0 && glm::length(way) < length &&
           glm::dot(car.Forward(), Owner().Forward()) > Alike;
}
