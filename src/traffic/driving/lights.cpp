#include "traffic/driving/lights.h"

#include <algorithm>

using namespace city;

namespace traffic
{

std::optional<GroupLight> Lights::Served(int number) const
{
    constexpr double Least = 5;                        // seconds of green
    constexpr float Soon = 5, Patience = 5, Long = 12; // seconds
    const Junction& junction = facts.roads.junctions[number];
    const auto shown = [&](int group, double when) { return facts.roads.SignalAt(number, group, when); };
    const int first = shown(1, time) == Signal::Green ? 1 : 0;
    const int group = first == 0 && junction.signals > Late ? Late : first; // the last that turned green
    if (junction.signals == 0 || junction.isDirected || shown(first, time) != Signal::Green) return {};

    const auto& [uses, comes] = junctions[number];
    if (shown(group, time) == Signal::Red)
    {
        const auto turnsLeft = [&](const auto& each) {
            return LaneOf(each.way).signal == first && LaneOf(each.way).turn == Turn::Left;
        };
        if (std::ranges::any_of(comes, turnsLeft) || std::ranges::any_of(uses, turnsLeft)) return {};
        return GroupLight{group, Signal::RedYellow};
    }

    const auto isTheirs = [&](int way) { return AreGreenTogether(LaneOf(way).signal, group); };
    const Guest* player = Player();
    const int playersWay =
        player && player->place && !LaneOf(player->place.lane).next.empty() ? LaneOf(player->place.lane).next[0] : None;
    const bool isPlayerHere = playersWay != None && LaneOf(playersWay).junction == number;
    const bool isPlayers = isPlayerHere && isTheirs(playersWay);
    const float playerWaits = isPlayerHere && !isPlayers ? player->stood : 0;
    const bool isWanted =
        playerWaits > 0 || std::ranges::any_of(comes, [&](const Approach& each) { return !isTheirs(each.way); });
    constexpr float LetIn = 20; // seconds, after which a player who is let in has missed his green
    if ((isPlayers && player->letIn > 0 && player->stood < LetIn) ||
        (!isWanted && !IsAnyCrossing(number, OthersThan(group), [](const CrossingUse& use) { return use.isWaitedAt; })))
    {
        if (shown(group, time + 2 * Tick) == Signal::Green) return {};
        return GroupLight{first, Signal::Green};
    }

    if (shown(group, time - Least) != Signal::Green) return {};
    if (isPlayers && player->stood == 0) return {}; // he counts on it
    // Those from the front won't stop before it is yellow.
    const bool isLeftStuck = std::ranges::any_of(uses, [&](const Use& use) {
        return LaneOf(use.way).turn == Turn::Left && (use.car == None || use.until != Never) &&
               (use.car == None ? player->stood : cars[use.car].stood) > Patience;
    });
    const bool isInUse = (isPlayers && player->idle < Long) || std::ranges::any_of(comes, [&](const Approach& each) {
                             return isTheirs(each.way) && each.distance < std::max(each.speed, 4.0f) * Soon;
                         });
    const bool isOthersTurn = isWanted && (!isInUse || playerWaits > Long) &&
                              !IsAnyCrossing(number, group, [](const CrossingUse& use) { return use.people != 0; });
    if (!isLeftStuck && !isOthersTurn) return {};
    return GroupLight{group, Signal::Yellow};
}

// Of those where people have green together with these lights.
bool Lights::IsAnyCrossing(int junction, int group, bool (*is)(const CrossingUse&)) const
{
    const auto& all = facts.roads.crossings;
    for (size_t i = 0; state.crossings && i < all.size(); ++i)
        if (all[i].junction == junction && all[i].signal != None && AreGreenTogether(all[i].signal, group) &&
            is((*state.crossings)[i]))
            return true;
    return false;
}

}
