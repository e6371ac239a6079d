#include "play/results/mistakes.h"

#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "framework/display/text_sizing.h"
#include "framework/game/game_manager.h"
#include "races/race_outcome.h"
#include "rules/instructor/advice.h"

SCENE_FIELDS(Mistakes, signs, advice, costs, iconColor, insteadOfThem)
SCENE_FIELDS(Praises, most, except)
SCENE_FIELDS(Dents, texts, repaired)

namespace
{

struct Mistake
{
    judge::Deed deed;
    int cost = 0; // in stars, or in points of a race, each time it was made
};

bool IsRace() { return KRVGameConstants::gameMode == GameMode::Challenge; }

// A mistake takes a point of a race, and what keeping that rule would have paid isn't earned.
int CostOf(const judge::Deed& deed)
{
    if (!IsRace()) return judge::CostsStar(deed);
    switch (deed.rule)
    {
    case judge::Rule::SeatBelt: return 1 + KRVGameConstants::SeatBeltPoints;
    case judge::Rule::Lights: return 1 + KRVGameConstants::TrafficSignalPoints;
    case judge::Rule::Stop: return 1 + KRVGameConstants::RoadSignsPoints;
    default: return 1;
    }
}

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
        known->cost += CostOf(deed);
    }
    const auto rule = [](const Mistake& one) { return one.deed.rule; };
    std::ranges::stable_sort(
        worst, {}, [&](const Mistake& one) { return std::pair(IsRace() ? -one.cost : one.cost == 0, rule(one)); });
    worst.resize(std::min(worst.size(), most));
    if (!IsRace()) std::ranges::stable_sort(worst, {}, rule);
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
        advice[i]->SetText(signs.size() == 1      ? told.inFull
                           : worst[i].deed.advice ? told.text
                                                  : Calmly(worst[i].deed.said));
        if (i >= costs.size()) continue;
        costs[i]->Owner().SetActive(worst[i].cost > 0);
        costs[i]->SetText(IsRace() ? fmt::format("−{}%", ScorePercent(worst[i].cost))
                                   : fmt::format("−{} <sprite=UI/Icons/Star>", worst[i].cost));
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
    if (told.size() > most) told.erase(told.begin() + 1, told.end() - static_cast<ptrdiff_t>(most - 1));
    std::string lines;
    for (const Notice& praise : told) lines += (lines.empty() ? "" : "\n") + Calmly(praise.Words());
    if (!lines.empty()) Get<Text>()->SetText(lines);
}

void Dents::OnEnable()
{
    const auto& result = KRVGameConstants::driveResult;
    if (result.dents < 1 && result.flaw) Get<Text>()->SetText(GlobalLocalisation::GetTextOrKey(result.flaw));
    if (result.dents < 1 || texts.empty()) return;
    const size_t last = std::min(static_cast<size_t>(result.dents), texts.size()) - 1;
    Get<Text>()->SetText((result.reviveVideoWatched > 0 ? repaired : texts[last]).GetValue());
}
