// Decides what stands where in the city: houses along the streets, lamps, signs and lights at the junctions, trees.
// The same plan gives the same city.
#pragma once

#include "city/city_kit.h"
#include "city/city_map.h"
#include "engine/core/random.h"

namespace city
{

struct Thing
{
    const engine::Object* what; // none: a block that a house on a slope stands on
    Vector3 position;
    float angle = 0;            // 0 looks along z
    const char* part = nullptr; // of the model: which sign it is
    Vector3 scale{1};
    int junction = None, signal = None; // of a light
};

class Furnisher
{
public:
    Furnisher(const CityMap& map, const CityKit& kit);
    void Furnish(); // may run on another thread

    std::vector<Thing> things; // neighbours stand together

private:
    struct Footprint
    {
        Vector2 middle, right, ahead; // half its sides
        bool isHouse = false;
    };
    static Footprint FootprintOf(const engine::Object& what, Vector3 position, float angle);
    bool IsFree(const Footprint& footprint) const;
    bool ReachesPavement(const Footprint& footprint) const;
    void Take(const Footprint& footprint);
    bool IsTaken(Vector2 point) const;
    bool IsUnderRoof(Vector2 tree) const; // with a part of its crown

    void FindNamed();
    void AddPlaces();
    void AddHouses(const StreetPiece& piece, float side);
    void AddFoundation(const Footprint& footprint, float floor);
    void AddGarden(const CityStyle& style, const Footprint& house, Vector3 position, float angle);
    struct Roadside
    {
        const StreetPiece& piece;
        const Street& street;
        float side; // 1: to the right of its line; -1

        bool IsInBays(float at) const;
        float BesideDoors(float at) const; // at the end of its bays: in their middle people get into cars and buses
        bool IsByCrossing(float at) const;
        bool HidesBend(float at) const;
    };
    void AddAlong(const StreetPiece& piece, float side);
    void AddLampsAlong(const Roadside& road);
    void AddTreesAlong(const Roadside& road);
    void AddOnPavement(const Roadside& road);
    bool HidesSign(const Roadside& road, float at) const;
    void Put(const Roadside& road, const engine::Object* what, float at, float right, float angle);
    void AddJunction(const Node& node);
    void AddCornerLamps(const Node& node);
    void AddLights(const Node& node, const Arm& arm, int junction);
    void AddSigns(const StreetPiece& piece);
    void AddSignsFor(const StreetPiece& piece, bool back);
    void AddLimits(const StreetPiece& piece, bool back, const Node& from);
    void AddSign(const StreetPiece& piece, float at, bool back, const char* part);
    void AddNoEntry(const StreetPiece& piece);
    void AddParkedCars();
    void AddTrees(const Area& area);
    void AddBanks();

    bool IsInField(Vector3 point) const;
    bool IsInYard(Vector3 point) const;
    const CityStyle* StyleAt(Vector3 point) const;
    Vector3 OnGround(Vector3 point) const;
    void Add(Thing thing) { things.push_back(thing); }

    struct Sign
    {
        float at; // distance along the piece of street
        bool back;
    };
    std::vector<Sign> signs; // of the piece that is being furnished

    const CityMap& map;
    const CityKit& kit;
    std::map<std::string, const engine::Object*> named; // in the plan; none where there is no such template
    random::Stream chance{7};
    Grid<Footprint> taken{Ground::Half, 32};
};

}
