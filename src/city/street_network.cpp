#include "city/street_network.h"

#include <algorithm>

namespace city
{

namespace
{
constexpr float Near = 8;        // metres: an end that comes so near another street is meant to join it
constexpr float Overpass = 3.5f; // metres of height between streets that cross without a junction
constexpr float CornerGap = 8;   // metres between the corners of a street

Curve Subdivided(const Curve& line)
{
    std::vector<Vector3> points;
    for (size_t i = 0; i + 1 < line.Points().size(); ++i)
    {
        const Vector3 a = line.Points()[i], b = line.Points()[i + 1];
        const int parts = std::max(1, static_cast<int>(std::ceil(glm::distance(a, b) / CornerGap)));
        for (int k = 0; k < parts; ++k)
            points.push_back(a + (b - a) * (static_cast<float>(k) / static_cast<float>(parts)));
    }
    points.push_back(line.Points().back());
    return Curve(std::move(points));
}

Curve PartOf(const Curve& ring, float from, float to) // over its seam
{
    if (to > from) return ring.Part(from, to);
    std::vector<Vector3> points = ring.Part(from, ring.Length()).Points();
    const Curve rest = ring.Part(0, to);
    points.insert(points.end(), rest.Points().begin(), rest.Points().end());
    return Curve(std::move(points));
}
}

StreetNetwork::StreetNetwork(Plan& plan, const Terrain& terrain)
{
    AddTracks(plan);
    for (Track& track : tracks) SetHeights(track, terrain);
    for (size_t a = 0; a < tracks.size(); ++a)
        for (size_t b = a + 1; b < tracks.size(); ++b) Meet(a, b);
    for (Track& track : tracks) AddEnds(track);
    MakePieces();

    const std::vector<const PlanJunction*> rules = FindPlanned(plan);
    setbacks.resize(nodes.size());
    for (size_t i = 0; i < nodes.size(); ++i)
    {
        SortArms(nodes[i]);
        SetBack(nodes[i]);
        Decide(nodes[i], rules[i]);
    }
    LevelJunctions();
    PlaceArms();
    AddCrossings(plan);
    AddBays(plan);
    AddSpans(terrain);
}

// What the plan says about each node, if anything.
std::vector<const PlanJunction*> StreetNetwork::FindPlanned(const Plan& plan)
{
    std::vector<const PlanJunction*> rules(nodes.size());
    for (const PlanJunction& junction : plan.junctions)
    {
        const bool isRing = junction.rule == JunctionRule::Roundabout;
        float least = isRing ? junction.radius + 3 : 15;
        int best = None;
        for (int i = 0; i < std::ssize(nodes); ++i)
        {
            const float apart = glm::distance(Flat(nodes[i].position), Flat(junction.points[0]));
            if (apart > least) continue;
            if (isRing) nodes[i].isRoundabout = true, nodes[i].name = junction.name;
            best = i;
            if (!isRing) least = apart;
        }
        if (best == None) junction.Problem("no streets meet there");
        if (best != None && !isRing) rules[best] = &junction, nodes[best].name = junction.name;
    }
    return rules;
}

void StreetNetwork::AddTracks(Plan& plan)
{
    streets = plan.streets;
    for (const Street& street : plan.streets)
    {
        const int number = static_cast<int>(&street - plan.streets.data());
        const Curve line = Rounded(street.points, street.bend, street.IsClosed());
        // Roundabouts take a piece out of the streets that lead through them.
        std::vector<std::pair<float, float>> gaps;
        for (const PlanJunction& ring : plan.junctions)
        {
            if (ring.rule != JunctionRule::Roundabout) continue;
            const auto nearest = line.NearestTo(ring.points[0]);
            if (nearest.apart < Near) gaps.emplace_back(nearest.distance - ring.radius, nearest.distance + ring.radius);
        }
        std::ranges::sort(gaps);
        float from = 0;
        gaps.emplace_back(line.Length(), line.Length());
        for (const auto& [begin, end] : gaps)
        {
            if (begin - from > Near)
                tracks.push_back(
                    {number, Subdivided(line.Part(from, begin)), street.IsClosed() && gaps.size() == 1, {}});
            from = end;
        }
    }
    for (const PlanJunction& junction : plan.junctions)
        if (junction.rule == JunctionRule::Roundabout) AddRoundabout(junction);
}

void StreetNetwork::AddRoundabout(const PlanJunction& junction)
{
    Street ring;
    ring.name = junction.name;
    ring.source = junction.source;
    ring.kind = StreetKind::OneWay;
    ring.lanes = 1;
    ring.speed = 30;
    ring.verge = 0;
    ring.pavement = 3;
    constexpr int Corners = 48;
    for (int i = 0; i <= Corners; ++i) // against the clock: cars keep to the right
    {
        const float angle = glm::two_pi<float>() * static_cast<float>(i) / Corners;
        ring.points.push_back(junction.points[0] + Vector3(std::cos(angle), 0, std::sin(angle)) * junction.radius);
    }
    tracks.push_back({static_cast<int>(streets.size()), Flattened(ring.points), true, {}});
    streets.push_back(std::move(ring));
}

// Between two corners whose height the plan gives a street rises evenly, else it follows the ground.
void StreetNetwork::SetHeights(Track& track, const Terrain& terrain) const
{
    auto natural = [&](float at) {
        constexpr float Even = 12; // metres
        return (terrain.HeightAt(Flat(track.line.At(at - Even))) + terrain.HeightAt(Flat(track.line.At(at))) * 2 +
                terrain.HeightAt(Flat(track.line.At(at + Even)))) /
               4;
    };
    struct Fixed
    {
        float at, height;
    };
    std::vector<Fixed> fixed;
    for (Vector3 corner : streets[track.street].points)
        if (const auto nearest = track.line.NearestTo(corner); nearest.apart < 40)
            fixed.push_back({nearest.distance, corner.y});
    std::vector<Vector3> points = track.line.Points();
    for (size_t i = 0; i < points.size(); ++i)
    {
        const float at = track.line.DistanceOf(i), ground = natural(at);
        auto next = std::ranges::find_if(fixed, [&](const Fixed& each) { return each.at >= at; });
        if (next == fixed.end()) next = fixed.end() - 1;
        const auto before = next == fixed.begin() ? next : next - 1;
        auto heightOf = [&](const Fixed& each) { return std::isnan(each.height) ? ground : each.height; };
        const float share = next->at > before->at ? (at - before->at) / (next->at - before->at) : 1;
        points[i].y = engine::Lerp(heightOf(*before), heightOf(*next), Smooth(share));
    }
    track.line = Curve(std::move(points));
}

int StreetNetwork::NodeAt(Vector3 place)
{
    for (int i = 0; i < std::ssize(nodes); ++i)
        if (glm::distance(nodes[i].position, place) < Near) return i;
    nodes.emplace_back().position = place;
    return static_cast<int>(nodes.size()) - 1;
}

void StreetNetwork::Join(size_t a, float distanceA, size_t b, float distanceB)
{
    const int node = NodeAt(tracks[b].line.At(distanceB));
    for (const auto& [track, distance] : {std::pair(a, distanceA), std::pair(b, distanceB)})
    {
        auto& cuts = tracks[track].cuts;
        const bool isKnown = std::ranges::any_of(cuts, [&, d = distance](const Track::Cut& cut) {
            return cut.node == node && std::abs(cut.distance - d) < 2 * Near;
        });
        if (!isKnown) cuts.push_back({distance, node});
    }
}

void StreetNetwork::Meet(size_t a, size_t b)
{
    const Curve &first = tracks[a].line, &second = tracks[b].line;
    auto isLevel = [&](float x, float y) { return std::abs(first.At(x).y - second.At(y).y) < Overpass; };
    std::vector<float> ends; // along the first
    for (const bool swap : {false, true})
    {
        const Track &one = tracks[swap ? b : a], &other = tracks[swap ? a : b];
        if (one.isClosed) continue;
        for (const float end : {0.0f, one.line.Length()})
        {
            const auto nearest = other.line.NearestTo(one.line.At(end));
            const float onFirst = swap ? nearest.distance : end, onSecond = swap ? end : nearest.distance;
            if (nearest.apart > Near || !isLevel(onFirst, onSecond)) continue;
            swap ? Join(b, end, a, nearest.distance) : Join(a, end, b, nearest.distance);
            ends.push_back(onFirst);
        }
    }
    const auto &p = first.Points(), &q = second.Points();
    for (size_t i = 0; i + 1 < p.size(); ++i)
        for (size_t k = 0; k + 1 < q.size(); ++k)
        {
            const Vector2 from = Flat(p[i]), u = Flat(p[i + 1]) - from, v = Flat(q[k + 1]) - Flat(q[k]),
                          apart = Flat(q[k]) - from;
            const float cross = u.x * v.y - u.y * v.x;
            if (std::abs(cross) < 1e-4f) continue;
            const float s = (apart.x * v.y - apart.y * v.x) / cross, t = (apart.x * u.y - apart.y * u.x) / cross;
            if (s < 0 || s >= 1 || t < 0 || t >= 1) continue;
            const float onFirst = first.DistanceOf(i) + s * glm::distance(p[i], p[i + 1]);
            const float onSecond = second.DistanceOf(k) + t * glm::distance(q[k], q[k + 1]);
            const bool isEnd = std::ranges::any_of(ends, [&](float end) { return std::abs(end - onFirst) < 2 * Near; });
            if (!isEnd && isLevel(onFirst, onSecond)) Join(a, onFirst, b, onSecond);
        }
}

void StreetNetwork::AddEnds(Track& track)
{
    if (track.isClosed)
    {
        if (track.cuts.empty()) track.cuts.push_back({0, NodeAt(track.line.At(0))});
        return;
    }
    for (const float end : {0.0f, track.line.Length()})
        if (std::ranges::none_of(track.cuts,
                                 [&](const Track::Cut& cut) { return std::abs(cut.distance - end) < 2 * Near; }))
        {
            nodes.emplace_back().position = track.line.At(end);
            track.cuts.push_back({end, static_cast<int>(nodes.size()) - 1});
        }
}

void StreetNetwork::MakePieces()
{
    for (Track& track : tracks)
    {
        std::ranges::sort(track.cuts, {}, &Track::Cut::distance);
        const size_t count = track.cuts.size();
        for (size_t i = 0; i + (track.isClosed ? 0 : 1) < count; ++i)
        {
            const Track::Cut &from = track.cuts[i], &to = track.cuts[(i + 1) % count];
            const int piece = static_cast<int>(pieces.size());
            const Curve line = count == 1 ? track.line : PartOf(track.line, from.distance, to.distance);
            pieces.push_back({track.street, line, from.node, to.node, {}});
            nodes[from.node].arms.push_back({.piece = piece, .atStart = true});
            nodes[to.node].arms.push_back({.piece = piece, .atStart = false});
        }
    }
}

void StreetNetwork::AddCrossings(const Plan& plan)
{
    for (const PlanLine& crossing : plan.crossings)
    {
        StreetPiece* best = nullptr;
        Curve::Nearest nearest{0, 12, 0};
        for (StreetPiece& piece : pieces)
            if (const auto here = piece.line.NearestTo(crossing.points[0]); here.apart < nearest.apart)
                nearest = here, best = &piece;
        constexpr float Room = 12; // metres from the next junction
        if (!best)
            crossing.Problem("there is no street to cross");
        else if (nearest.distance < Room || nearest.distance > best->line.Length() - Room)
            crossing.Problem("it is too near a junction");
        else
            best->crossings.push_back(nearest.distance);
    }
    for (StreetPiece& piece : pieces) std::ranges::sort(piece.crossings);
}

// Three cars, then green with a tree, and so on; none where they would hide a crossing or a junction. Where a shelter stands, buses
// halt in their place.
void StreetNetwork::AddBays(const Plan& plan)
{
    constexpr float FromJunction = 14, FromCrossing = 9, Green = 6;
    constexpr int InARow = 3;
    for (StreetPiece& piece : pieces)
    {
        const Side parking = streets[piece.street].parking;
        for (const auto& [side, right] : {std::pair(Side::Right, 1.0f), std::pair(Side::Left, -1.0f)})
        {
            if (parking != side && parking != Side::Both) continue;
            float at = FromJunction;
            while (at + InARow * Bay::Length < piece.line.Length() - FromJunction)
            {
                const float end = at + InARow * Bay::Length;
                const auto crossing = std::ranges::find_if(
                    piece.crossings, [&](float each) { return each > at - FromCrossing && each < end + FromCrossing; });
                if (crossing == piece.crossings.end())
                    piece.bays.push_back({at, end, right}), at = end + Green;
                else
                    at = *crossing + FromCrossing;
            }
        }
        for (BayRow& row : piece.bays)
            row.isBusStop = std::ranges::any_of(plan.places, [&](const Place& place) {
                return place.name == "Props/BusStop" && std::ranges::any_of(place.points, [&](Vector3 point) {
                           constexpr float Pavement = 2; // metres
                           const auto near = piece.line.NearestTo(point);
                           const float behind = near.right * row.side - streets[piece.street].Half() - Bay::Width;
                           return behind > 0 && behind < Pavement && near.distance > row.from && near.distance < row.to;
                       });
            });
    }
}

// Over a river, over another street, and through a hill.
void StreetNetwork::AddSpans(const Terrain& terrain)
{
    constexpr float Look = 2, River = 0.3f, High = 4, Deep = 6; // metres
    enum Kind { OnGround, Bridge, Tunnel };
    for (StreetPiece& piece : pieces)
    {
        auto kindAt = [&](float at) {
            const Vector3 here = piece.line.At(at);
            const float above = here.y - terrain.HeightAt(Flat(here));
            if (above < -Deep) return Tunnel;
            return above > High || terrain.RiverDepthAt(Flat(here)) > River ? Bridge : OnGround;
        };
        Kind before = OnGround;
        for (float at = 0; at < piece.line.Length(); at += Look)
        {
            const Kind kind = kindAt(at);
            if (kind != before && kind != OnGround) piece.spans.push_back({at, at, kind == Tunnel});
            if (kind != OnGround) piece.spans.back().to = std::min(at + Look, piece.line.Length());
            before = kind;
        }
        const auto bridge = std::ranges::find(piece.spans, false, &Span::isTunnel);
        if (!streets[piece.street].opens || bridge == piece.spans.end()) continue;
        const float middle = (bridge->from + bridge->to) / 2;
        piece.opening = {middle - Opening::Length / 2, middle + Opening::Length / 2};
    }
}

const Arm& StreetNetwork::EndOf(const StreetPiece& piece, bool atStart) const
{
    const int number = static_cast<int>(&piece - pieces.data());
    return *std::ranges::find_if(nodes[atStart ? piece.from : piece.to].arms,
                                 [&](const Arm& each) { return each.piece == number && each.atStart == atStart; });
}

std::vector<Vector2> StreetNetwork::WaysOverGreen(const StreetPiece& piece) const
{
    const float length = piece.line.Length();
    std::vector<Vector2> ways;
    if (EndOf(piece, true).hasCrossing) ways.emplace_back(0, StripesTo);
    for (const float at : piece.crossings) ways.emplace_back(at - HalfCrossing, at + HalfCrossing);
    if (EndOf(piece, false).hasCrossing) ways.emplace_back(length - StripesTo, length);
    return ways;
}

const Span* StreetPiece::SpanAt(float distance) const
{
    const auto span =
        std::ranges::find_if(spans, [&](const Span& each) { return distance >= each.from && distance < each.to; });
    return span == spans.end() ? nullptr : &*span;
}

}
