#include "play/results/mistakes.h"

#include "core/state/drive_result.h"
#include "engine/core/field_types.h"
#include "framework/display/text_sizing.h"
#include "framework/game/game_manager.h"
#include "rules/instructor/advice.h"

SCENE_FIELDS(Mistakes, signs, advice, costs, iconColor, insteadOfThem)
SCENE_FIELDS(Praises, most, except)
SCENE_FIELDS(Dents, texts, repaired)

namespace
{

struct Mistake
{
    judge::Deed deed;
    int stars = 0; // that it has cost, each time it was made
};

// Each once, the worst first. Those that have cost stars are never left out. Where there is room for one only, it is the latest,
// which has cost the lesson.
std::vector<Mistake> WorstMistakes(size_t most)
{
    if (most == 1 && !judge::deeds.empty()) return {{judge::latest}};
    std::vector<Mistake> worst;
    for (const judge::Deed& deed : judge::deeds)
    {
        auto known = std::ranges::find_if(
            worst, [&](const Mistake& other) { return other.deed.rule == deed.rule && other.deed.sign == deed.sign; });
        if (known == worst.end()) known = worst.insert(known, {deed});
        known->stars += judge::CostsStar(deed);
    }
    const auto rule = [](const Mistake& one) { return one.deed.rule; };
    std::ranges::stable_sort(worst, {}, [&](const Mistake& one) { return std::pair(one.stars == 0, rule(one)); });
    worst.resize(std::min(worst.size(), most));
    std::ranges::stable_sort(worst, {}, rule);
    return worst;
}

// "Stop sign followed." What was called out over the road is only told here.
std::string Calmly(std::string words)
{
    if (words.starts_with("¡")) words.erase(0, std::string_view("¡").size());
    if (!words.ends_with('!')) return words;
    words.pop_back();
    while (words.ends_with(' ')) words.pop_back();
    return words + '.';
}

}

void Mistakes::OnCreate()
{
    Write();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &Mistakes::Write);
}

void Mistakes::Write()
{
    const std::vector<Mistake> worst = WorstMistakes(signs.size());
    Owner().SetActive(!worst.empty());
    if (insteadOfThem) insteadOfThem->SetActive(worst.empty());
    for (size_t i = 0; i < signs.size(); ++i)
    {
        signs[i]->Owner().Parent()->SetActive(i < worst.size());
        if (i >= worst.size()) continue;
        const Advice told(worst[i].deed);
        signs[i]->sprite = told.sign;
        signs[i]->color = told.isIcon ? iconColor : Color();
        advice[i]->SetText(signs.size() == 1 ? told.inFull : told.text);
        if (i >= costs.size()) continue;
        costs[i]->Owner().SetActive(worst[i].stars > 0);
        costs[i]->SetText(fmt::format("−{} <sprite=UI/Icons/Star>", worst[i].stars));
    }
    if (!worst.empty()) StartRoutine(MatchSizes());
}

// Once the rows know how wide they are.
Routine Mistakes::MatchSizes()
{
    co_await NextFrame();
    if (auto* sizes = Get<framework::MatchTextSizes>()) sizes->RunAgain();
}

void Praises::OnEnable()
{
    std::vector<Notice> told = judge::praises;
    std::erase_if(told,
                  [&](const Notice& praise) { return std::ranges::find(except, praise.text.Data) != except.end(); });
    std::string lines;
    for (size_t i = told.size() - std::min(most, told.size()); i < told.size(); ++i)
        lines += (lines.empty() ? "" : "\n") + Calmly(told[i].Words());
    if (!lines.empty()) Get<Text>()->SetText(lines);
}

void Dents::OnEnable()
{
    const auto& result = KRVGameConstants::driveResult;
    if (result.dents < 1 || texts.empty()) return;
    const size_t last = std::min(static_cast<size_t>(result.dents), texts.size()) - 1;
    Get<Text>()->SetText((result.reviveVideoWatched > 0 ? repaired : texts[last]).GetValue());
}
