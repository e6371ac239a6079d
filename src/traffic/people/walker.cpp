/*
 * Keeps a walker's place as metres along a way and picks the way that follows. Against the line,
 * `at` counts from the line's far end, so lookups on the line use its length minus `at`. Whoever
 * changes the way or the direction must call ChooseNext before Ahead, which may run on into
 * `next`.
 */
#include "traffic/people/walker.h"

#include <algorithm>

namespace traffic
{

using city::None, city::RightOf;

unsigned Walker::Chance(unsigned count)
{
    chance = chance * 1664525 + 1013904223;
    // The lowest bits of such a generator repeat after a few draws, so they are dropped.
    return (chance >> 8) % count;
}

void Walker::Enter(const Walkways& all, int newWay, bool back, float metres)
{
    ways = &all;
    way = newWay;
    isBack = back;
    at = metres;
    ChooseNext();
    const Place here = Ahead(0);
    ahead = engine::Normalized({here.way.x, 0, here.way.z});
    position = here.point + RightOf(here.way) * side;
    doing = Doing::Walks;
    speed = since = waited = hurries = aside = obstacle = 0;
    mayCross = isBlocked = false;
}

void Walker::TurnRound()
{
    isBack = !isBack;
    // The same spot, counted from the other end: 3 of 10 metres become 7.
    at = Way().line.Length() - at;
    waited = 0;
    mayCross = IsOnRoad(); // else it looks again
    Become(Doing::Walks);
    ChooseNext();
}

Walker::Place Walker::Ahead(float metres) const
{
    const Walkway* on = &Way();
    bool back = isBack;
    metres += at;
    if (const float length = on->line.Length(); metres > length)
    {
        metres -= length;
        on = &ways->ways[next];
        back = isNextBack;
    }
    if (!back) return {on->line.At(metres), on->line.WayAt(metres)};
    metres = on->line.Length() - metres;
    return {on->line.At(metres), -on->line.WayAt(metres)};
}

bool Walker::IsOnRoad() const
{
    const float along = isBack ? Way().line.Length() - at : at;
    return along > Way().kerb && along < Way().farKerb;
}

std::pair<float, float> Walker::Kerbs() const
{
    const float length = Way().line.Length();
    // Seen from the other end the kerbs swap: on 10 metres, 2 and 7 become 3 and 8.
    return isBack ? std::pair(length - Way().farKerb, length - Way().kerb) : std::pair(Way().kerb, Way().farKerb);
}

// A dead end turns the walker round. Where nothing is marked, few cross: drivers would have to stop at each corner.
void Walker::ChooseNext()
{
    constexpr unsigned Few = 5; // one in so many
    const Walkway& on = Way();
    std::vector<int> ends = isBack ? on.atStart : on.atEnd;
    const auto isUnmarked = [&](int each) {
        const Walkway& one = ways->ways[each];
        return one.IsOverRoad() && !one.hasStripes && one.signal == None;
    };
    // Four times in five the unmarked crossings are struck out, unless nothing else is left, so
    // this never makes a dead end.
    if (Chance(Few) != 0 && !std::ranges::all_of(ends, isUnmarked)) std::erase_if(ends, isUnmarked);
    next = ends.empty() ? way : ends[Chance(static_cast<unsigned>(ends.size()))];
    const Vector3 here = isBack ? on.line.Points().front() : on.line.Points().back();
    const std::vector<Vector3>& points = ways->ways[next].line.Points();
    isNextBack = next == way ? !isBack : glm::distance(here, points.back()) < glm::distance(here, points.front());
}

}
