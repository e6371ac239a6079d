#include "play/results/mistakes.h"

#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "rules/instructor/advice.h"

SCENE_FIELDS(Mistakes, signs, advice, iconColor, insteadOfThem)

namespace
{

// Each once, the worst first. Where there is room for one only, it is the latest, which has cost the lesson.
std::vector<judge::Deed> WorstMistakes(size_t most)
{
    if (most == 1 && !judge::deeds.empty()) return {judge::latest};
    std::vector<judge::Deed> worst;
    for (const judge::Deed& deed : judge::deeds)
    {
        const auto isSame = [&](const judge::Deed& other) {
            return other.rule == deed.rule && other.sign == deed.sign;
        };
        if (std::ranges::none_of(worst, isSame)) worst.push_back(deed);
    }
    std::ranges::stable_sort(worst, {}, &judge::Deed::rule);
    worst.resize(std::min(worst.size(), most));
    return worst;
}

}

void Mistakes::OnCreate()
{
    Write();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &Mistakes::Write);
}

void Mistakes::Write()
{
    const std::vector<judge::Deed> worst = WorstMistakes(signs.size());
    Owner().SetActive(!worst.empty());
    if (insteadOfThem) insteadOfThem->SetActive(worst.empty());
    for (size_t i = 0; i < signs.size(); ++i)
    {
        signs[i]->Owner().Parent()->SetActive(i < worst.size());
        if (i >= worst.size()) continue;
        const Advice told(worst[i]);
        signs[i]->sprite = told.sign;
        signs[i]->color = told.isIcon ? iconColor : Color();
        advice[i]->SetText(told.text);
    }
}
