#include "rules/instructor/advice.h"

#include "engine/core/assets.h"
#include "framework/localisation/localisable.h"

using judge::Rule;

namespace
{

const std::map<Rule, const char*> SignOf{{Rule::Any, "UI/Icons/Finish"},
                                         {Rule::Stop, "Pictures/Signs/Stop"},
                                         {Rule::Yield, "Pictures/Signs/Yield"},
                                         {Rule::People, "Pictures/Signs/Crossing"},
                                         {Rule::Lights, "Pictures/Signs/SignalAhead"},
                                         {Rule::Speed, "Pictures/Signs/Speed50"},
                                         {Rule::MinimumSpeed, "Pictures/Signs/MinimumSpeed50"},
                                         {Rule::NoEntry, "Pictures/Signs/NoEntry"},
                                         {Rule::NoPassing, "Pictures/Signs/NoPassing"},
                                         {Rule::NoTurn, "Pictures/Signs/NoRightTurn"},
                                         {Rule::Lane, "Pictures/Signs/RightLane"},
                                         {Rule::WrongSide, "Pictures/Signs/KeepRight"},
                                         {Rule::Pavement, "UI/Icons/Person"},
                                         {Rule::NoStopping, "Pictures/Signs/NoStopping"},
                                         {Rule::Blinkers, "UI/Icons/Blinkers"},
                                         {Rule::Headlights, "UI/Icons/Headlights"},
                                         {Rule::RollingBack, "UI/Icons/Warning"},
                                         {Rule::SeatBelt, "UI/Icons/SeatBelt"},
                                         {Rule::Crash, "UI/Icons/Crash"}};

}

// A situation has words of its own.
Advice::Advice(const judge::Deed& deed) : sign(deed.sign), isIcon(false), text(deed.said), inFull(deed.said)
{
    if (sign) return;
    const bool isWithoutSigns = deed.advice && std::string_view(deed.advice) == "Advice.Yield.Right";
    const std::string picture = deed.limit > 0   ? fmt::format("Pictures/Signs/Speed{}", deed.limit)
                                : isWithoutSigns ? "Pictures/Signs/Crossroads"
                                                 : SignOf.at(deed.rule);
    sign = resources::Load<engine::Sprite>(picture);
    isIcon = picture.starts_with("UI/Icons");
    const std::string key = deed.advice ? deed.advice : fmt::format("Advice.{}", EnumName(deed.rule));
    text = LocalisableText::CreateLocalised(key).GetValue();
    inFull = deed.advice ? text : fmt::format("{} {}", deed.said, text); // its own advice says it already
}
