// What stands beside the streets and at their junctions: lamps, trees, benches, signs and lights.

#include "city/furnisher.h"
#include "city/street_meshes.h"

#include <algorithm>

namespace city
{

using engine::Object;

bool Furnisher::Roadside::IsInBays(float at) const
{
    return std::ranges::any_of(piece.bays, [&](const BayRow& row) {
        return row.side == side && at > row.Begin() - 0.8f && at < row.End() + 0.8f;
    });
}

float Furnisher::Roadside::BesideDoors(float at) const
{
    constexpr float Corner = 1, Farthest = 9; // metres
    constexpr float TurningIn = 4;            // that a long vehicle swings over the kerb before a bay, and behind it
    for (const BayRow& row : piece.bays)
        for (const float end : {row.from + Corner, row.to - Corner})
            if (row.side == side && at > row.from - TurningIn && at < row.to + TurningIn &&
                std::abs(at - end) < Farthest)
                return end;
    return at;
}

bool Furnisher::Roadside::IsByCrossing(float at) const
{
    return std::ranges::any_of(piece.crossings, [&](float crossing) { return std::abs(crossing - at) < 3; });
}

// What stands on its inner side.
bool Furnisher::Roadside::HidesBend(float at) const
{
    constexpr float Reach = 14, Sharp = 0.3f; // metres before and behind; the sine of the turn between them
    const Vector3 before = piece.line.WayAt(at - Reach), behind = piece.line.WayAt(at + Reach);
    return side * glm::dot(RightOf(before), behind) > Sharp;
}

bool Furnisher::HidesSign(const Roadside& road, float at) const
{
    constexpr float Sight = 25; // metres from which it must be seen
    const bool back = road.side < 0;
    const Node& next = map.network.nodes[back ? road.piece.from : road.piece.to];
    const Vector3 right = RightOf(road.piece.line.WayAt(at)) * road.side;
    const auto isClosed = [&](const Arm& arm) { // to whoever turns in there, as signs round the corner say
        return map.network.StreetOf(arm).IsOneWay() && !arm.atStart && glm::dot(arm.out, right) > 0.5f;
    };
    if ((back ? at : road.piece.line.Length() - at) < Sight && std::ranges::any_of(next.arms, isClosed)) return true;
    return std::ranges::any_of(signs, [&](const Sign& sign) {
        const float before = sign.back ? at - sign.at : sign.at - at;
        return sign.back == back && before > -1.5f && before < Sight;
    });
}

void Furnisher::Put(const Roadside& road, const Object* what, float at, float right, float angle)
{
    const Curve& line = road.piece.line;
    const Vector3 out = RightOf(line.WayAt(at)) * road.side, place = line.At(at) + out * right;
    if (IsTaken(Flat(place)) || (at > road.piece.opening.from && at < road.piece.opening.to)) return;
    Add({what, place + engine::Up * (road.street.HasKerbs() ? KerbHeight : 0), HeadingOf(-out) + angle});
}

void Furnisher::AddAlong(const StreetPiece& piece, float side)
{
    const Roadside road{piece, map.network.StreetOf(piece), side};
    if (road.street.lamps && kit.lamp && road.street.kind != StreetKind::Tram) AddLampsAlong(road);
    if (!road.street.trees.empty()) AddTreesAlong(road);
    if (road.street.HasKerbs()) AddOnPavement(road);
}

void Furnisher::AddLampsAlong(const Roadside& road)
{
    const Street& street = road.street;
    const bool isWide = street.kind == StreetKind::Main || street.kind == StreetKind::Motorway;
    const float apart = isWide ? 32.0f : 44.0f, kerb = street.Half() + (street.HasKerbs() ? 0.55f : 1.2f);
    constexpr float TurnedOff = 12; // metres behind a junction, where a long bus still swings over the kerb
    const float length = road.piece.line.Length();
    // Else its post would cover a sign, or stand where people cross.
    const auto clear = [&](float at) {
        constexpr float Beside = 1.6f, Behind = 1.5f, Before = 6, Beyond = 3; // metres
        const auto sign = std::ranges::find_if(
            signs, [&](const Sign& each) { return each.back == (road.side < 0) && std::abs(each.at - at) < Beside; });
        if (sign != signs.end()) at = sign->at + Behind * road.side;
        if (sign != signs.end() && at > length - StreetNetwork::LineTo)
            return sign->at - Before; // there stand the lights
        const auto crossing =
            std::ranges::find_if(road.piece.crossings, [&](float each) { return std::abs(each - at) < Beyond; });
        return crossing == road.piece.crossings.end() ? at : *crossing + Beyond * road.side;
    };
    for (float next = road.side > 0 ? TurnedOff : 8 + apart / 2; next < length - 4; next += apart)
        if (const Span* span = road.piece.SpanAt(next); !span || !span->isTunnel)
        {
            const float at = clear(road.BesideDoors(road.side > 0 ? next : std::min(next, length - TurnedOff)));
            Put(road, kit.lamp, at, kerb + (road.IsInBays(at) ? Bay::Width : 0), 0);
        }
}

// Between the bays, where there are any.
void Furnisher::AddTreesAlong(const Roadside& road)
{
    const Street& street = road.street;
    const Object* tree = named.at(street.trees);
    const bool hasBays = street.parking != Side::None;
    const auto isBetween = [&](float at) {
        return std::ranges::any_of(road.piece.bays, [&](const BayRow& row) {
            return row.side == road.side && std::abs(at - row.to - 3) < 0.5f;
        });
    };
    if (!tree) return;
    for (float at = 11; at < road.piece.line.Length() - 9; at += hasBays ? 1 : 12)
    {
        if ((hasBays && !isBetween(at)) || road.IsInBays(at) || road.IsByCrossing(at) || road.piece.SpanAt(at))
            continue;
        const float turn = chance.Float(0, 360); // also of a tree that is left out: all others stay as they are
        if (!HidesSign(road, at) && !road.HidesBend(at)) Put(road, tree, at, street.Half() + 1.25f, turn);
    }
}

// Benches and the like, as the style of its houses has them.
void Furnisher::AddOnPavement(const Roadside& road)
{
    const Curve& line = road.piece.line;
    const float length = line.Length();
    if (length <= 20) return;
    const CityStyle* style = StyleAt(line.At(length / 2) + RightOf(line.WayAt(length / 2)) * (road.side * 20));
    if (!style || style->pavement.empty()) return;
    for (float at = chance.Float(10, 10 + style->apart); at < length - 10;
         at += chance.Float(0.6f, 1.4f) * style->apart)
        if (!road.IsByCrossing(at) && !road.piece.SpanAt(at))
            Put(road, chance.Pick(style->pavement), at, road.street.Half() + SideWidth(road.street) - 0.8f, 0);
}

// ---- Signs

// Beside the lanes that lead towards it, and facing them.
void Furnisher::AddSign(const StreetPiece& piece, float at, bool back, const char* part)
{
    constexpr float TurningIn = 4; // metres that a long vehicle swings over the kerb before a bay
    if (!kit.sign) return;
    signs.push_back({at, back});
    const Street& street = map.network.StreetOf(piece);
    const Vector3 way = piece.line.WayAt(at) * (back ? -1.0f : 1.0f);
    const Roadside road{piece, street, back ? -1.0f : 1.0f};
    const bool isByBays = road.IsInBays(at) || road.IsInBays(back ? at - TurningIn : at + TurningIn);
    const float up = street.HasKerbs() ? KerbHeight : 0, right = street.Half() + 0.6f + (isByBays ? Bay::Width : 0);
    Add({kit.sign, piece.line.At(at) + RightOf(way) * right + engine::Up * up, HeadingOf(-way), part});
}

void Furnisher::AddSigns(const StreetPiece& piece)
{
    const Street& street = map.network.StreetOf(piece);
    if (street.kind == StreetKind::Tram || piece.line.Length() < 14) return;
    for (const float at : piece.crossings)
    {
        AddSign(piece, at - 2.6f, false, "Crossing");
        if (!street.IsOneWay()) AddSign(piece, at + 2.6f, true, "Crossing");
    }
    AddSignsFor(piece, false);
    if (!street.IsOneWay())
        AddSignsFor(piece, true);
    else if (!map.network.nodes[piece.from].isRoundabout)
        AddNoEntry(piece);
}

// On both sides, each turned towards those who would come in round the other corner.
void Furnisher::AddNoEntry(const StreetPiece& piece)
{
    constexpr float Turned = 40; // degrees
    const size_t first = things.size();
    const float at = piece.line.Length() - 2;
    AddSign(piece, at, true, "NoEntry");
    if (things.size() == first) return;
    Thing& left = things[first];
    const Vector3 aside = RightOf(piece.line.WayAt(at));
    Thing right = left;
    right.position += aside * (2 * glm::dot(piece.line.At(at) - left.position, aside));
    left.angle += Turned;
    right.angle -= Turned;
    Add(right);
}

// For the traffic of one direction.
void Furnisher::AddSignsFor(const StreetPiece& piece, bool back)
{
    const Street& street = map.network.StreetOf(piece);
    const float length = piece.line.Length(), begin = back ? length - 7 : 7, end = back ? 5.5f : length - 5.5f;
    const Node &from = map.network.nodes[back ? piece.to : piece.from],
               &to = map.network.nodes[back ? piece.from : piece.to];
    if (street.IsOneWay() && !from.isRoundabout && street.HasKerbs()) AddSign(piece, begin, back, "OneWay");
    if (to.arms.size() == 1) AddSign(piece, begin, back, "DeadEnd");
    if (!from.isRoundabout || !street.IsClosed()) AddLimits(piece, back, from);
    if (to.isRoundabout && !street.IsClosed()) AddSign(piece, back ? end + 9 : end - 9, back, "Roundabout");

    const Rule rule = map.network.EndOf(piece, back).rule;
    const bool hasRails = std::ranges::any_of(
        to.arms, [&](const Arm& each) { return map.network.StreetOf(each).kind == StreetKind::Tram; });
    if (rule == Rule::Lights) signs.push_back({end, back}); // as good as one
    if (hasRails)
        AddSign(piece, end, back, "RailCrossing");
    else if (rule == Rule::Stop)
        AddSign(piece, end, back, "Stop");
    else if (rule == Rule::Yield)
        AddSign(piece, end, back, "Yield");
}

// The limit, where it is another than on the street before, and again along the way.
void Furnisher::AddLimits(const StreetPiece& piece, bool back, const Node& from)
{
    static constexpr int Speeds[] = {20, 30, 40, 50, 60, 80, 100};
    static constexpr const char* Signs[] = {"Speed20", "Speed30", "Speed40", "Speed50",
                                            "Speed60", "Speed80", "Speed100"};
    constexpr float First = 12, Again = 220, ToTheEnd = 28; // metres
    const float speed = map.network.StreetOf(piece).speed, length = piece.line.Length();
    const auto* limit = std::ranges::find(Speeds, static_cast<int>(speed));
    if (limit == std::end(Speeds)) return;
    const auto isOther = [&](const Arm& arm) { return map.network.StreetOf(arm).speed != speed; };
    const bool changes = std::ranges::any_of(from.arms, [&](const Arm& arm) {
        const StreetPiece& before = map.network.pieces[arm.piece];
        const Node& other = map.network.nodes[arm.atStart ? before.to : before.from];
        const bool hasRoom = before.line.Length() > First + ToTheEnd; // else its sign stands here
        return isOther(arm) || (!hasRoom && std::ranges::any_of(other.arms, isOther));
    });
    for (float along = changes ? First : Again; along + ToTheEnd < length; along += Again)
    {
        const float at = back ? length - along : along;
        const Span* span = piece.SpanAt(at);
        if (!span || !span->isTunnel) AddSign(piece, at, back, Signs[limit - Speeds]);
    }
}

void Furnisher::AddJunction(const Node& node)
{
    AddCornerLamps(node);
    if (node.signals == 0) return;
    const int junction = static_cast<int>(&node - map.network.nodes.data());
    for (const Arm& arm : node.arms) AddLights(node, arm, junction);
}

// A crossroads is wider than the lamps along its streets reach.
void Furnisher::AddCornerLamps(const Node& node)
{
    constexpr float Wide = 9, Cut = 1.9f; // metres: from its middle to its arms; of the corner, which a long bus cuts
    if (!kit.lamp || node.arms.size() < 3 || node.isRoundabout || node.reach < Wide) return;
    for (size_t i = 0; i < node.arms.size(); i += 2)
    {
        const Curve corner = map.network.CornerOf(node, i);
        const float middle = corner.Length() / 2;
        const Vector3 out = -RightOf(corner.WayAt(middle)), place = corner.At(middle) + out * Cut;
        const bool isByRails = std::ranges::any_of(map.roads.lanes, [&](const Lane& lane) {
            constexpr float Room = 2; // metres from the middle of a track
            return lane.isTram && lane.line.NearestTo(place).apart < Room;
        });
        if (map.network.StreetOf(node.arms[i]).HasKerbs() && !isByRails && !IsTaken(Flat(place)))
            Add({kit.lamp, place + engine::Up * KerbHeight, HeadingOf(-out)});
    }
}

void Furnisher::AddLights(const Node& node, const Arm& arm, int junction)
{
    const Street& street = map.network.StreetOf(arm);
    const Vector3 in = -arm.out, right = RightOf(in);
    const bool comesIn = !(street.IsOneWay() && arm.atStart);
    const Vector3 line = arm.end + arm.out * (StreetNetwork::StopLineOf(arm) - 0.6f) + engine::Up * KerbHeight;
    const Object* light = street.lanes > 1 ? kit.trafficLightArm : kit.trafficLight;
    if (comesIn && light)
        Add({light, line + right * (street.Half() + 0.5f), HeadingOf(arm.out), nullptr, Vector3(1), junction,
             arm.signal});
    if (!arm.hasCrossing || !kit.walkLight) return;
    constexpr float Cut = 1; // metres from the kerb, which a long bus swings over at the corner
    const Vector3 crossing = arm.end + arm.out * (StreetNetwork::StripesFrom - 0.3f) + engine::Up * KerbHeight;
    for (const float side : {-1.0f, 1.0f}) // each faces the traffic from the other side
        Add({kit.walkLight, crossing + right * (side * (street.Half() + Cut)), HeadingOf(right * -side), nullptr,
             Vector3(1), junction, node.WalkSignal(arm)});
}

}
