#include "rules/instructor/advice.h"

#include "engine/core/assets.h"
#include "framework/localisation/localisable.h"

// Where it has a sign of its own, it has such words too.
Advice::Advice(const judge::Deed& deed) : sign(deed.sign), isIcon(false), text(deed.said), inFull(deed.said)
{
    if (sign) return;
    const bool isWithoutSigns = deed.advice && std::string_view(deed.advice) == "Advice.Yield.Right";
    const std::string picture = deed.limit > 0   ? fmt::format("Pictures/Signs/Speed{}", deed.limit)
                                : isWithoutSigns ? "Pictures/Signs/Crossroads"
                                                 : judge::KindOf(deed.rule).sign;
    sign = resources::Load<engine::Sprite>(picture);
    isIcon = picture.starts_with("UI/Icons");
    const std::string key = deed.advice ? deed.advice : fmt::format("Advice.{}", EnumName(deed.rule));
    text = LocalisableText::CreateLocalised(key).GetValue();
    inFull = deed.advice ? text : fmt::format("{} {}", deed.said, text); // its own advice says it already
}
