// What the kinds of mistakes are like, from the worst to the least: the only place that knows which is graver.
#include "rules/zones/judge.h"

namespace judge
{

namespace
{

using enum Weight;
using KRVGameConstants::BlinkersCoinsPenalty, KRVGameConstants::PutSeatBeltCoinsPenalty,
    KRVGameConstants::TrafficSignalsCoinsPenalty;
constexpr bool MakesWay = true, StaysOn = false;
constexpr Kind kinds[] = {{Rule::People, Grave, StaysOn, "Pictures/Signs/Crossing"},
                          {Rule::Crash, Serious, StaysOn, "UI/Icons/Crash"},
                          {Rule::Lights, Grave, StaysOn, "Pictures/Signs/SignalAhead", TrafficSignalsCoinsPenalty},
                          {Rule::NoEntry, Grave, StaysOn, "Pictures/Signs/NoEntry"},
                          {Rule::WrongSide, Grave, StaysOn, "Pictures/Signs/KeepRight"},
                          {Rule::Stop, Grave, StaysOn, "Pictures/Signs/Stop"},
                          {Rule::Yield, Grave, StaysOn, "Pictures/Signs/Yield"},
                          {Rule::Speed, Slight, StaysOn, "Pictures/Signs/Speed50"},
                          {Rule::Pavement, Slight, MakesWay, "UI/Icons/Person"},
                          {Rule::NoPassing, Slight, StaysOn, "Pictures/Signs/NoPassing"},
                          {Rule::NoTurn, Slight, StaysOn, "Pictures/Signs/NoRightTurn"},
                          {Rule::RollingBack, Slight, StaysOn, "UI/Icons/Warning"},
                          {Rule::Lane, Slight, MakesWay, "Pictures/Signs/RightLane"},
                          {Rule::Blinkers, Slight, StaysOn, "UI/Icons/Blinkers", BlinkersCoinsPenalty},
                          {Rule::Headlights, Slight, StaysOn, "UI/Icons/Headlights"},
                          {Rule::SeatBelt, Slight, StaysOn, "UI/Icons/SeatBelt", PutSeatBeltCoinsPenalty},
                          {Rule::NoStopping, Slight, MakesWay, "Pictures/Signs/NoStopping"},
                          {Rule::MinimumSpeed, Slight, MakesWay, "Pictures/Signs/MinimumSpeed50"},
                          {Rule::Any, Slight, StaysOn, "UI/Icons/Finish"}};

}

int RankOf(Rule rule) { return static_cast<int>(std::ranges::find(kinds, rule, &Kind::rule) - std::begin(kinds)); }

const Kind& KindOf(Rule rule)
{
    static constexpr Kind Unlisted{Rule::Any, Slight, StaysOn, "UI/Icons/Warning"};
    const int rank = RankOf(rule);
    return rank < std::ssize(kinds) ? kinds[rank] : Unlisted;
}

}
