#include "play/results/mistakes.h"

#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "rules/instructor/advice.h"

SCENE_FIELDS(Mistakes, signs, advice, iconColor, insteadOfThem)

namespace
{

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
    Write();
    GameManager::SafeAddListener(this, &Mistakes::LanguageChanged);
}

bool Mistakes::LanguageChanged(const LocalisationChangedMessage&)
{
    Write();
    return true;
}

void Mistakes::Write()
{
    const std::vector<judge::Deed> last = LastMistakes(signs.size());
    Owner().SetActive(!last.empty());
    if (insteadOfThem) insteadOfThem->SetActive(last.empty());
    for (size_t i = 0; i < signs.size(); ++i)
    {
        signs[i]->Owner().Parent()->SetActive(i < last.size());
        if (i >= last.size()) continue;
        const Advice told(last[i]);
        signs[i]->sprite = told.sign;
        signs[i]->color = told.isIcon ? iconColor : Color();
        advice[i]->SetText(told.text);
    }
}
