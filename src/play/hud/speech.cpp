#include "play/hud/speech.h"

#include <algorithm>
#include <utility>

namespace
{

constexpr double ToEnd = std::numeric_limits<double>::infinity(), Heard = -1;

// Seconds.
constexpr double ReadLoss = 2.5, ReadAside = 1.5, ReadAll = 3;
constexpr double Together = 1; // two praises are one
constexpr double Seen = 1.2;   // what is no longer so
constexpr double Fresh = 3.5;  // a praise that waits, or what was cut short; later nobody knows what it was about

// The loss is that of a star. Coins and the blinkers are asides, on panels of their own.
enum Kind { LostStar, Scolding, Explanation, Kindness, Aside };

// How long what stands there is left alone by what comes next. Heard: to its end if it is important, else not at all.
// clang-format off
constexpr double LeftAlone[][5] = {
    // by a loss  a scolding  explanation  kindness   an aside
    {ReadLoss,    ReadLoss,   ReadLoss,    ReadLoss,  ToEnd},    // a loss
    {0,           Heard,      Heard,       Heard,     ToEnd},    // a scolding
    {0,           Heard,      Heard,       Heard,     ToEnd},    // an explanation
    {0,           0,          0,           Heard,     ToEnd},    // kindness
    {0,           0,          ReadAside,   ReadAside, Together}, // an aside
};
// clang-format on

// What can't wait comes like a loss.
Kind KindOf(const Speech::Remark& remark, bool isNext = false)
{
    if (remark.panel != Speech::Panel::Notice) return Aside;
    if (remark.notice.deed > 0 || (isNext && remark.notice.isUrgent)) return LostStar;
    return remark.mood == Mood::Stern ? Scolding : remark.mood == Mood::Calm ? Explanation : Kindness;
}

// Of these only the last one waits. A star that is lost is always told, and so is how to signal, once in a life.
bool IsHint(const Speech::Remark& remark) { return remark.notice.deed == 0 && remark.panel != Speech::Panel::Blinkers; }

// Each star that is lost is told, and each praise pays.
bool IsSameAgain(const Speech::Remark& one, const Speech::Remark& other)
{
    return one.coins == 0 && other.coins == 0 && one.notice.deed == other.notice.deed && one.Words() == other.Words();
}

}

std::string Speech::Remark::Words() const
{
    std::string words;
    for (const Notice& praise : before) words += praise.Words() + "\n";
    return words + notice.Words();
}

// The time from which on; ToEnd: once there is silence. What is no longer so holds nothing back, and one sentence about a deed
// makes way for the next: how the car is after a crash.
double Speech::MayFollow(const Remark& next) const
{
    if (!isSaying || (next.notice.deed > 0 && next.notice.deed == said.notice.deed)) return 0;
    const double alone = LeftAlone[KindOf(said)][KindOf(next, true)];
    if (alone == Heard) return said.notice.isImportant && said.notice.Holds() ? ToEnd : 0;
    return saidAt + alone;
}

void Speech::Say(const Remark& remark, double now)
{
    if (!remark.notice.Holds()) return;
    std::erase_if(waiting, [&](const Waiting& one) { return IsSameAgain(one.remark, remark); });
    const bool isSameBreath = remark.coins > 0 && said.coins > 0 && now - saidAt < Together;
    const double from = isSameBreath ? 0 : MayFollow(remark);
    if (from == ToEnd) return WaitForSilence(remark, now);
    if (from > now) return waiting.push_back({remark});

    const bool isUnread = isSaying && said.panel == Panel::Notice && now - saidAt < ReadAll;
    if (remark.notice.isUrgent)
        std::erase_if(waiting, [](const Waiting& one) { return IsHint(one.remark); });
    else if (isUnread && said.mood != Mood::Stern && remark.mood == Mood::Stern)
        waiting.push_back({said, true, now + Fresh});
    const Remark last = std::exchange(said, remark);
    if (isSameBreath)
    {
        said.before = last.before;
        said.before.push_back(last.notice);
        said.coins += last.coins;
    }
    saidAt = now;
    isSaying = true;
    ++count;
    if (said.notice.told) said.notice.told();
}

// Of several hints only the last one waits, and it goes first; a praise waits behind none.
void Speech::WaitForSilence(const Remark& remark, double now)
{
    const bool isPraise = remark.coins > 0;
    const auto isAlike = [&](const Waiting& one) { return one.forSilence && IsHint(one.remark) == IsHint(remark); };
    const auto stays = [&](const Waiting& one) { return isAlike(one) && one.until == Forever; };
    if (isPraise && std::ranges::any_of(waiting, stays)) return;
    if (!isPraise) std::erase_if(waiting, isAlike);
    const auto place = remark.panel == Panel::Notice ? waiting.begin() : waiting.end();
    waiting.insert(place, {remark, true, isPraise ? now + Fresh : Forever});
}

// What is no longer so goes once one has seen that it was there.
const Speech::Remark* Speech::At(double now)
{
    if (isSaying && !said.notice.Holds() && now - saidAt >= (said.notice.deed > 0 ? ReadLoss : Seen)) End();
    std::erase_if(waiting, [now](const Waiting& one) { return now >= one.until; });
    const auto isDue = [&](const Waiting& one) { return one.forSilence ? !isSaying : MayFollow(one.remark) <= now; };
    for (auto one = waiting.begin(); (one = std::ranges::find_if(waiting, isDue)) != waiting.end();)
    {
        const Remark next = one->remark;
        waiting.erase(one);
        Say(next, now);
    }
    return Said();
}

void Speech::Forget()
{
    said = {};
    isSaying = false;
    waiting.clear();
}
