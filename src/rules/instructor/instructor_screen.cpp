#include "rules/instructor/instructor_screen.h"

#include "core/once.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/scene.h"
#include "services/firebase_helper.h"

using namespace KRVGameConstants;

SCENE_FIELDS(InstructorScreen, InstructorControl)
SCENE_NEEDS(InstructorScreen, InstructorControl)
SCENE_OPERATIONS(InstructorScreen, LoadNextScene)
SCENE_FIELDS(CharacterImageTeamSelection, team_one, team_two)

namespace
{

bool IsFirstUse() { return PreviousScene == "Intro" || PreviousScene == SceneName::MAIN_SCENE; }

// The menu stands in for screens that the game doesn't have.
void Open(const std::string& scene) { scenes::Load(scenes::Exists(scene) ? scene : Main_Menu()); }

}

void InstructorScreen::OnCreate()
{
    InstructorControl->changed.Clear();
    InstructorControl->mayBeNone = IsFirstUse();
    InstructorControl->SelectSilently(SelectedInstructorGroup);
}

void InstructorScreen::OnStart() { InstructorControl->changed.Add(this, &InstructorScreen::SetInstructorGroup); }

void InstructorScreen::OnDisable()
{
    if (InstructorControl) InstructorControl->changed.RemoveAllOf(this);
}

void InstructorScreen::SetInstructorGroup(int index) { SelectedInstructorGroup = index; }

void InstructorScreen::LoadNextScene()
{
    const bool isFirst = PreviousScene == "Intro";
    AnalyticsEvent("instructor")
        .With("select", SelectedInstructorGroup.Get())
        .With("source", isFirst ? "ftue" : "settings")
        .Send();
    if (!isFirst) return Open(PreviousScene == "Settings" ? PreviousScene : Main_Menu());
    if (!Once("FTUE_LevelSelect")) return Open(Main_Menu());
    MainMenuState = MENUSTATE::Campus_Menu;
    Open("Campus_Menu_FTUE");
    AnalyticsEvent("ftue").With("display_level_select", "shown").SendWithNext();
}

void CharacterImageTeamSelection::OnEnable()
{
    Get<Image>()->sprite = SelectedInstructorGroup == 0 ? team_one : team_two;
}
