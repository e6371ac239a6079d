// Keeps the pavements around the player busy: whoever is left behind comes again farther on. Without objects.
//
//     Bustle bustle(traffic::Walkways::Of(roads), seed);
//     for (Walker& one : people) bustle.Add(one);
//     bustle.Follow(player.position);              // every frame
#pragma once

#include "engine/core/random.h"
#include "traffic/people/walking.h"

namespace traffic
{

class Bustle
{
public:
    // Metres from the player: up to there people are seen; beyond the horizon they are needed elsewhere.
    static constexpr float Sight = 100, Horizon = 120;

    Bustle(Walkways ways, uint64_t seed) : ways(std::move(ways)), chance(seed) {}

    const Walkways ways;
    std::vector<Walker*> people;
    void Add(Walker& walker);
    void Follow(Vector3 player);

private:
    bool Put(Walker& walker, float nearest, float farthest, Vector3 heading = Vector3(0));
    void FindWays();
    float ShareAt(Vector3 place) const;
    bool IsCrowded() const;

    std::vector<std::pair<float, int>> around; // the ways near the player, with the metres up to the end of each
    Vector3 focus{0}, searched{0};             // where the player is, and was when they were found
    size_t turn = 0;
    engine::random::Stream chance;
};

}
