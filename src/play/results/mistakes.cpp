#include "play/results/mistakes.h"

#include "core/state/drive_result.h"
#include "engine/core/field_types.h"
#include "framework/display/text_sizing.h"
#include "framework/game/game_manager.h"
#include "play/kinds/drive_kind.h"
#include "play/kinds/mistake.h"
#include "rules/instructor/advice.h"

SCENE_FIELDS(Mistakes, signs, advice, costs, iconColor, insteadOfThem)
SCENE_FIELDS(Praises, most, except, common)
SCENE_FIELDS(Dents, texts, repaired)

namespace
{

// The worst first. Where there is room for one only, it is the latest, which has cost the drive.
std::vector<Mistake> WorstMistakes(size_t most)
{
    if (most == 1 && !judge::deeds.empty()) return {{judge::latest}};
    if (most == 1) return {};
    return ThisDrive().Mistakes(most);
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
        costs[i]->SetText(ThisDrive().Price(worst[i].cost));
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
    const auto isCommon = [&](const Notice& praise) {
        return std::ranges::find(common, praise.text.Data) != common.end();
    };
    if (!std::ranges::all_of(told, isCommon)) std::erase_if(told, isCommon);
    std::vector<std::string> lines; // a lesson may praise what the road praises, too
    for (const Notice& praise : told)
        if (const std::string line = Calmly(praise.Words()); std::ranges::find(lines, line) == lines.end())
            lines.push_back(line);
    if (lines.size() > most) lines.erase(lines.begin() + 1, lines.end() - static_cast<ptrdiff_t>(most - 1));
    if (!lines.empty()) Get<Text>()->SetText(fmt::format("{}", fmt::join(lines, "\n")));
}

void Dents::OnEnable()
{
    const auto& result = KRVGameConstants::driveResult;
    if (result.dents < 1 && result.flaw) Get<Text>()->SetText(GlobalLocalisation::GetTextOrKey(result.flaw));
    if (result.dents < 1 || texts.empty()) return;
    const size_t last = std::min(static_cast<size_t>(result.dents), texts.size()) - 1;
    Get<Text>()->SetText((result.reviveVideoWatched > 0 ? repaired : texts[last]).GetValue());
}
