// The plan of a city, as people write it: a line for each street, junction, hill or house. How, says
// assets/resources/README.md.
//
//     street "Mill Lane" kind=Residential parking=Right  -60,0  20,0  80,40
//     junction "Mill Square" rule=Lights  -60,0
//
// Points are x,z in metres, or x,z,height. What is wrong in it is logged with file and line, and left out.
#pragma once

#include "engine/core/math.h"

#include <filesystem>
#include <string>
#include <vector>

namespace city
{

using engine::Vector2;
using engine::Vector3;

struct PlanLine
{
    std::string name;
    std::string source;          // "City/Town.city:12", for messages
    std::vector<Vector3> points; // their height is not a number where the ground decides

    void Problem(const std::string& text) const;
};

enum class StreetKind { Residential, Main, OneWay, Motorway, Slip, Tram };
enum class Side { None, Left, Right, Both };

struct Street : PlanLine
{
    StreetKind kind = StreetKind::Residential;
    int lanes = 0;                   // each way. What is 0 here, or below it, is as usual for its kind
    float speed = 0;                 // km/h
    float verge = -1, pavement = -1; // width of the green or the bays at the kerb, and of the pavement behind it
    Side parking = Side::None;       // bays in the verge
    std::string trees;               // a template that stands along the verges
    float bend = 0;                  // radius of its corners
    bool lamps = true;
    bool opens = false; // its first bridge, for ships

    bool IsOneWay() const;
    bool IsClosed() const; // a ring: its last point is its first
    bool HasKerbs() const;
    float Half() const; // from its middle to the kerb
    float LaneWidth() const;
};

enum class JunctionRule { Usual, Priority, RightFirst, Stop, Lights, Roundabout };

// Streets that meet are joined anyway; this says how.
struct PlanJunction : PlanLine
{
    JunctionRule rule = JunctionRule::Usual;
    float radius = 17; // of a roundabout, to the middle of its lane
};

struct Hill : PlanLine
{
    float height = 10, radius = 100; // metres; below 0 it is a hollow
};

struct River : PlanLine
{
    float width = 30, depth = 4;
};

enum class Surface { Grass, Paving, Earth, Crops, Wheat, Asphalt };

// For walks through parks and gardens, closed to cars. Of asphalt it is their way in.
struct Path : PlanLine
{
    float width = 2.6f;
    Surface surface = Surface::Paving;
};

// A piece of ground: what stands there, and what it is covered with. The last one that holds a point counts.
struct Area : PlanLine
{
    std::string style; // what is built along its streets: a file in City/Styles; empty: nothing
    Surface surface = Surface::Grass;
    std::string trees; // scattered over it
    float apart = 14;  // metres between those

    bool yard = false; // nothing else is built there, and none of the trees of the area below it stand there

    bool Holds(Vector3 point) const;
    bool IsField() const { return surface >= Surface::Crops || yard; } // lies over another area
};

// A template at one place, at each of several, or in a row along a line.
struct Place : PlanLine // its name is that of the template
{
    float angle = 0; // 0 looks along z; in a row, from the line
    float step = 0;  // metres between those of a row
    float clear = 0; // radius that nothing else is built in; 0: as large as it is
};

struct Plan
{
    std::vector<Street> streets;
    std::vector<PlanJunction> junctions;
    std::vector<PlanLine> crossings; // one point each, on a street
    std::vector<Hill> hills;
    std::vector<River> rivers;
    std::vector<Path> paths;
    std::vector<Area> areas;
    std::vector<Place> places;

    // The file, and those of the quarters beside it: NAME.quarter.
    static Plan Read(const std::filesystem::path& file);
    void Add(const std::string& text, const std::string& source);

    const Area* AreaAt(Vector3 point) const; // that lies below the fields; none where the world ends
    Surface SurfaceAt(Vector3 point) const;  // between the streets
    bool IsWayIn(Vector3 point) const;       // for cars, from a street
};

}
