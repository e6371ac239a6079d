#include "play/kinds/mistake.h"

Mistake& LineOf(std::vector<Mistake>& lines, const judge::Deed& deed)
{
    const auto known = std::ranges::find_if(
        lines, [&](const Mistake& other) { return other.deed.rule == deed.rule && other.deed.sign == deed.sign; });
    if (known == lines.end()) return lines.emplace_back(Mistake{deed});
    // A house, and another car: what holds for both.
    if (deed.rule == judge::Rule::Crash && known->deed.advice != deed.advice) known->deed.advice = "Advice.Crash";
    return *known;
}
