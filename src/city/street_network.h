// The streets of a plan, joined where they meet: pieces of street between junctions, with their heights, and the form of the
// junctions. The meshes and the road graph are both made from it.
#pragma once

#include "city/road_graph.h"
#include "city/terrain.h"

namespace city
{

// One end of a piece of street, as a junction sees it.
struct Arm
{
    int piece = None;
    bool atStart = false; // of the piece
    Vector3 end, out;     // the middle of the street where the junction begins, and the way out of it
    Rule rule = Rule::Free;
    bool isPriority = false, hasCrossing = false;
    int signal = None;
};

struct Node
{
    std::string name;
    Vector3 position;
    std::vector<Arm> arms;     // clockwise, seen from above
    float reach = 0;           // metres to its farthest arm
    bool isRoundabout = false; // a part of one
    int signals = 0;           // groups of lights

    // The group with which people cross an arm.
    int WalkSignal(const Arm& arm) const { return arm.signal == 1 && signals > Late ? Late : OthersThan(arm.signal); }
};

// Places to park, one behind the other, along a piece of street.
struct BayRow
{
    float from, to;         // distances along its middle
    float side;             // 1: on its right, -1: on its left
    bool isBusStop = false; // one long bay, into which and out of which the kerb leads buses

    static constexpr float Lead = 5; // metres
    float Begin() const { return isBusStop ? from - Lead : from; }
    float End() const { return isBusStop ? to + Lead : to; }
};

// Where a street doesn't lie on the ground.
struct Span
{
    float from, to; // distances along its middle
    bool isTunnel;  // else a bridge
};

// Where a bridge opens: the leaves that lie there are things of their own.
struct Opening
{
    static constexpr float Length = 16;
    float from = 0, to = 0; // distances along the street's middle
};

struct StreetPiece
{
    int street = None;            // in StreetNetwork::streets
    Curve line;                   // its middle, from the edge of one junction to that of the next
    int from = None, to = None;   // nodes
    std::vector<float> crossings; // distances of those between its ends
    std::vector<BayRow> bays;
    std::vector<Span> spans;
    Opening opening;

    const Span* SpanAt(float distance) const;
};

class StreetNetwork
{
public:
    StreetNetwork(Plan& plan, const Terrain& terrain);

    std::vector<Street> streets; // those of the plan, and the rings of its roundabouts
    std::vector<StreetPiece> pieces;
    std::vector<Node> nodes;

    const Street& StreetOf(const Arm& arm) const { return streets[pieces[arm.piece].street]; }

    const Street& StreetOf(const StreetPiece& piece) const { return streets[piece.street]; }
    const Arm& EndOf(const StreetPiece& piece, bool atStart) const;
    // Where people walk between pavement and crosswalk: distances from and to, one after the other.
    std::vector<Vector2> WaysOverGreen(const StreetPiece& piece) const;
    // The kerb between an arm and the next one: from the first one's edge to the other's.
    Curve CornerOf(const Node& node, size_t arm) const;

    // Distances from a junction's edge, along each of its arms.
    static constexpr float StripesFrom = 0.8f, StripesTo = 3.8f, LineFrom = 4.8f, LineTo = 5.2f;
    static constexpr float HalfCrossing = 1.75f; // metres along the street, of a crosswalk between junctions
    static float StopLineOf(const Arm& arm) { return arm.hasCrossing ? LineFrom : 0.5f; }

private:
    struct Track // a street, or what a roundabout leaves of it
    {
        int street;
        Curve line;
        bool isClosed;
        struct Cut
        {
            float distance;
            int node;
        };
        std::vector<Cut> cuts;
    };
    void AddTracks(Plan& plan);
    void AddRoundabout(const PlanJunction& junction);
    void SetHeights(Track& track, const Terrain& terrain) const;
    void Meet(size_t a, size_t b);
    void Join(size_t a, float distanceA, size_t b, float distanceB);
    int NodeAt(Vector3 place);
    void AddEnds(Track& track);
    void MakePieces();
    std::vector<const PlanJunction*> FindPlanned(const Plan& plan);

    // ---- junction_forms.cpp

    void SortArms(Node& node);
    void SetBack(Node& node);
    void Decide(Node& node, const PlanJunction* rule);
    void LevelJunctions();
    void PlaceArms();

    // ---- What lies along the streets

    void AddCrossings(const Plan& plan);
    void AddBays(const Plan& plan);
    void AddSpans(const Terrain& terrain);

    std::vector<Track> tracks;
    std::vector<std::vector<float>> setbacks; // of the arms of each node
};

}
