#include "play/results/mistakes.h"

#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/remote_values.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "framework/display/text_sizing.h"
#include "framework/game/game_manager.h"
#include "play/kinds/race.h"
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

Mistake& LineOf(std::vector<Mistake>& lines, const judge::Deed& deed)
{
    const auto known = std::ranges::find_if(
        lines, [&](const Mistake& other) { return other.deed.rule == deed.rule && other.deed.sign == deed.sign; });
    if (known == lines.end()) return lines.emplace_back(Mistake{deed});
    // A house, and another car: what holds for both.
    if (deed.rule == judge::Rule::Crash && known->deed.advice != deed.advice) known->deed.advice = "Advice.Crash";
    return *known;
}

// What keeping it would have paid.
int PayOf(judge::Rule rule)
{
    switch (rule)
    {
    case judge::Rule::SeatBelt: return KRVGameConstants::SeatBeltPoints;
    case judge::Rule::Lights: return KRVGameConstants::TrafficSignalPoints;
    case judge::Rule::Stop: return KRVGameConstants::RoadSignsPoints;
    default: return 0;
    }
}

// Puts what the race has missed into the lines of what has cost it, and returns the rest. The opponent has kept all rules.
int ChargeRace(std::vector<Mistake>& lines)
{
    constexpr int FullHealth = 4;
    const auto& result = KRVGameConstants::driveResult;
    const int forTime = result.isDecidedByTime, car = FullHealth * KRVGameConstants::HealthPoint;
    int left = ScoreManager::GetAIPointsBalance() - result.AICarPoints + car - ScoreManager::GetPlayerPointsBalance() +
               (result.Level_win_lose ? forTime : -forTime);
    const auto charge = [&](const judge::Deed& deed, int points) {
        const int cost = std::clamp(points, 0, std::max(left, 0)); // nobody has less than nothing
        if (cost > 0) LineOf(lines, deed).cost += cost;
        left -= cost;
    };
    charge({judge::Rule::Crash, "", {}, 0, 0, "Advice.Crash"}, car - result.playerCarPoints);
    for (const judge::Deed& deed : judge::deeds) charge(deed, 1);
    for (const judge::Deed& deed : judge::deeds) charge(deed, PayOf(deed.rule));
    // Just after a mistake, no sign pays.
    for (const judge::Deed& deed : judge::deeds) charge(deed, KRVGameConstants::RoadSignsPoints);
    return left;
}

// The last line takes what the others leave, so that they add up.
void AddRest(std::vector<Mistake>& lines, size_t most, int rest)
{
    if (rest <= 0 && lines.size() <= most) return;
    for (; lines.size() >= most; lines.pop_back()) rest += lines.back().cost;
    if (rest > 0) lines.push_back({{judge::Rule::Any, "", {}, 0, 0, "Race.Missed"}, rest});
}

std::vector<Mistake> LossesOfRace(size_t most)
{
    std::vector<Mistake> lines;
    for (const judge::Deed& deed : judge::deeds) LineOf(lines, deed); // also those that found no point to take
    const int rest = ChargeRace(lines);
    std::ranges::stable_sort(lines, {},
                             [](const Mistake& one) { return std::pair(-one.cost, judge::RankOf(one.deed.rule)); });
    AddRest(lines, most, rest);
    return lines;
}

// Each once. Those that have cost stars come first; the rest found only the last one, which always stays.
std::vector<Mistake> MistakesOfLesson(size_t most)
{
    std::vector<Mistake> worst;
    for (const judge::Deed& deed : judge::deeds) LineOf(worst, deed).cost += judge::CostsStar(deed);
    std::ranges::stable_sort(worst, {},
                             [](const Mistake& one) { return std::pair(one.cost == 0, judge::RankOf(one.deed.rule)); });
    worst.resize(std::min(worst.size(), most));
    return worst;
}

// The worst first. Where there is room for one only, it is the latest, which has cost the drive.
std::vector<Mistake> WorstMistakes(size_t most)
{
    if (most == 1 && !judge::deeds.empty()) return {{judge::latest}};
    if (most == 1) return {};
    return Race::Current() ? LossesOfRace(most) : MistakesOfLesson(most);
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
        costs[i]->SetText(Race::Current() ? fmt::format("−{}%", ScorePercent(worst[i].cost))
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
