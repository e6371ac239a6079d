#include "ui/rewards/experience_bar.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "economy/experience/experience.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "engine/core/time.h"

SCENE_FIELDS(CalculateXP, XPFillSlider, XPLevelText, XPBarGlow, duration, waits, filled)
SCENE_NEEDS(CalculateXP, XPFillSlider, XPLevelText, XPBarGlow)
SCENE_OPERATIONS(CalculateXP, UpdateXP)
SCENE_FIELDS(ShowXPSkilllevel)
SCENE_FIELDS(CalculateCareerProgress, percentageText, progressSlider)
SCENE_NEEDS(CalculateCareerProgress, percentageText)

using namespace KRVGameConstants;

void CalculateXP::OnStart()
{
    XPBarGlow->SetActive(false);
    Show(previousXP);
    if (!waits) UpdateXP();
}

void CalculateXP::Show(float experience)
{
    XPFillSlider->fillAmount = experience - std::floor(experience);
    XPLevelText->SetText(experience::LevelAt(experience));
}

void CalculateXP::UpdateXP()
{
    const float from = previousXP, to = experience::Now();
    {
        const preferences::Together shown;
        previousXP = to;
        previousXPFloat = to - std::floor(to);
        if (totalXPCount != experience::LevelAt(to)) SetTotalXPCount(experience::LevelAt(to));
    }
    StopRoutines();
    StartRoutine(Fill(from, to));
}

Routine CalculateXP::Fill(float from, float to)
{
    XPBarGlow->SetActive(from != to);
    for (float time = from == to ? duration - 0.5f : 0; time < duration; time += time::RealDelta())
    {
        Show(glm::mix(from, to, time / duration));
        co_await NextFrame();
    }
    ShowFull();
}

void CalculateXP::Finish()
{
    StopRoutines();
    ShowFull();
}

void CalculateXP::ShowFull()
{
    Show(previousXP);
    if (auto* title = Owner().GetInChildren<ShowXPSkilllevel>()) title->Show();
    XPBarGlow->SetActive(false);
    filled();
}

void ShowXPSkilllevel::OnEnable()
{
    RunOnMessage::OnEnable();
    Show();
}

bool ShowXPSkilllevel::RunMethod(const LocalisationChangedMessage&)
{
    Show();
    return true;
}

void ShowXPSkilllevel::Show()
{
    if (auto* label = Get<Text>()) label->SetText(text::ToUpper(skillLevel(), GlobalLocalisation::LanguageCode()));
}

int CalculateCareerProgress::GetPercentage()
{
    int won = 0, all = 0;
    for (int i = 0; i <= static_cast<int>(CAMPUSDIFFICULTY::EXPERT); ++i)
    {
        const auto [wonHere, allHere] = neighbours.LevelsOfDifficulty(static_cast<CAMPUSDIFFICULTY>(i));
        won += wonHere;
        all += allHere;
    }
    return all > 0 ? won * 100 / all : 0;
}

void CalculateCareerProgress::Apply()
{
    const int percentage = GetPercentage();
    percentageText->SetText(GlobalLocalisation::FormatText("LevelSelect.completed.Text", {percentage}));
    if (progressSlider) progressSlider->fillAmount = static_cast<float>(percentage) / 100;
}
