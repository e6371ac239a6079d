// Keeps the pavements around the player busy: people who are left behind come again farther on, out of view.
// Without objects.
//
//     Bustle bustle(traffic::Walkways::Of(roads), seed);
//     for (Walker& one : people) bustle.Add(one);
//     bustle.Follow(player.position, seconds);     // every frame
#pragma once

#include "engine/core/random.h"
#include "traffic/people/walking.h"

namespace traffic
{

class Bustle
{
public:
    static constexpr float Horizon = 180; // metres from the player; people farther away are needed elsewhere

    Bustle(Walkways all, uint64_t seed);

    const Walkways ways;
    std::vector<Walker*> people;
    std::function<bool(Vector3)> isSeen; // whether the player would see a person there; none: the player sees nothing
    struct Door
    {
        Vector3 threshold, out;
    };
    std::vector<Door> doors; // of houses

    void Add(Walker& walker);
    void Follow(Vector3 player, float seconds);

private:
    struct Place
    {
        int way = city::None;
        float at = 0;
        const Door* door = nullptr;
    };
    bool IsNeeded(const Walker& walker) const; // elsewhere
    bool Put(Walker& walker, bool arrives);
    bool ComeOut(Walker& walker);
    void Enter(Walker& walker, const Place& place);
    void FindWays();
    float ShareAt(Vector3 place) const;
    bool HasRoom(int way) const;
    void AvoidTwin(Walker& one) const;
    const Walker* TwinOf(const Walker& walker, Vector3 place, float near = 30) const; // who looks the same
    bool IsSeen(Vector3 place) const { return isSeen && isSeen(place); }

    std::vector<Vector3> corners;              // where streets meet
    std::vector<std::pair<float, int>> around; // the ways near the player, with the metres up to the end of each
    std::vector<Place> doorsAround;
    Vector3 focus{0}, heading{0}, searched{0}; // where the player is, and drives; where that was when they were found
    float untilDoor = 0;                       // seconds until the next one may come out of a house
    size_t turn = 0;
    engine::random::Stream chance;
};

}
