#include "play/results/mistakes.h"

#include "engine/core/assets.h"
#include "engine/core/field_types.h"
#include "framework/localisation/localisable.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(Mistakes, signs, advice, iconColor, insteadOfThem)

namespace
{

using judge::Rule;

const std::map<Rule, const char*> SignOf{{Rule::Stop, "Pictures/Signs/Stop"},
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
                                         {Rule::Blinkers, "UI/Icons/BlinkerLeft"},
                                         {Rule::Headlights, "UI/Icons/Headlights"},
                                         {Rule::RollingBack, "UI/Icons/Warning"},
                                         {Rule::SeatBelt, "UI/Icons/SeatBelt"},
                                         {Rule::Crash, "UI/Icons/Crash"}};

// The last ones, each once: what cost the lesson is among them.
std::vector<judge::Deed> LastMistakes(size_t most)
{
    std::vector<judge::Deed> last;
    for (auto deed = judge::deeds.rbegin(); deed != judge::deeds.rend() && last.size() < most; ++deed)
    {
        const auto isSame = [&](const judge::Deed& other) {
            return other.rule == deed->rule && other.sign == deed->sign;
        };
        if (std::ranges::none_of(last, isSame)) last.push_back(*deed);
    }
    return last;
}

}

void Mistakes::OnCreate()
{
    const std::vector<judge::Deed> last = LastMistakes(signs.size());
    Owner().SetActive(!last.empty());
    if (insteadOfThem) insteadOfThem->SetActive(last.empty());
    for (size_t i = 0; i < signs.size(); ++i)
    {
        signs[i]->Owner().Parent()->SetActive(i < last.size());
        if (i >= last.size()) continue;
        const judge::Deed& deed = last[i];
        const std::string_view picture = SignOf.at(deed.rule);
        signs[i]->sprite = deed.sign ? deed.sign.Get() : resources::Load<Sprite>(std::string(picture));
        signs[i]->color = !deed.sign && picture.starts_with("UI/Icons") ? iconColor : Color();
        const auto text = LocalisableText::CreateLocalised(fmt::format("Advice.{}", EnumName(deed.rule)));
        advice[i]->SetText(deed.sign ? deed.said : text.GetValue());
    }
}
