#include "ui/navigation/back_button.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/input/input.h"
#include "framework/dialogs/dialog_instance.h"
#include "services/ad_helper.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(KRVBackButtonHelper)
SCENE_FIELDS(BackButton)
SCENE_FIELDS(BackButtonFunction, PopupsToDisable, SceneName)
SCENE_FIELDS(MenuBackButtonFunction)
SCENE_FIELDS(CampusLevelSelectBackButtonFunction)

using namespace KRVGameConstants;

namespace
{

bool Contains(const std::string& name, std::string_view part) { return name.find(part) != std::string::npos; }

// The scene that lies over the first one.
const Scene* Overlay() { return scenes::All().size() > 1 ? scenes::All()[1] : nullptr; }

}

void KRVBackButtonHelper::GameSetup()
{
    SingletonPersistant::GameSetup();
    scenes::Loaded().Add(this, &KRVBackButtonHelper::Remember);
}

void KRVBackButtonHelper::OnFrame()
{
    if (input::WasBackPressed() && DialogInstance::ShownCount() == 0)
        BackButtonPressed(); // a dialog has keys of its own
}

void KRVBackButtonHelper::Remember(Scene& scene)
{
    if (scenes::All().size() > 1 || scene.name == CommonCitySceneToLoad()) return;
    PreviousScene = std::exchange(CurrentScene, scene.name);
}

void BackButtonFunction::OnEnable()
{
    screens.push_back(this);
    KRVBackButtonHelper::BackButtonPressed.Clear();
    KRVBackButtonHelper::BackButtonPressed.Add(&BackButtonFunction::AnswerNewest);
}

void BackButtonFunction::OnDisable() { std::erase(screens, this); }

void BackButtonFunction::AnswerNewest()
{
    std::erase(screens, nullptr);
    if (!screens.empty()) screens.back()->GoBack();
}

bool BackButtonFunction::ClosePopup()
{
    for (const Ref<Object>& popup : PopupsToDisable)
        if (popup && popup->IsActive()) return popup->SetActive(false), true;
    return false;
}

void BackButtonFunction::Report(const char* source)
{
    AnalyticsEvent("tap_screen_button").With("button_name", "back_button").With("source", source).Send();
}

void BackButtonFunction::GoBack()
{
    if (ClosePopup()) return;
    const std::string& screen = scenes::Active()->name;
    if (Contains(screen, SceneName::GAMEOVER) || Contains(screen, SceneName::INTERIMSCREEN)) return LeaveResult();
    MainMenuState = gameMode == GameMode::Open_World ? MENUSTATE::FreeDrive_Menu : MENUSTATE::Campus_Menu;
    if (PreviousScene == SceneName::GARAGE)
        scenes::Load(PreviousScene);
    else
        scenes::Load(SceneName.empty() ? Main_Menu() : SceneName);
}

// A gift that lies over it goes first.
void BackButtonFunction::LeaveResult() const
{
    const std::string top = scenes::All().back()->name;
    if (scenes::All().size() == 1) return neighbours.OpenMenuTab(chapterMode);
    if (top == "Rewards")
    {
        scenes::Unload(top);
        Report("rewards");
    }
    if (Contains(scenes::Active()->name, SceneName::GAMEOVER)) Report("levelend");
    KRVAdHelper::ToggleBanner(true);
}

void MenuBackButtonFunction::GoBack()
{
    if (ClosePopup()) return;
    if (const Scene* tab = Overlay())
    {
        for (auto [part, source] : {std::pair("Campus", "levelselect_career"), std::pair("Challenge", "challenge_menu"),
                                    std::pair("FreeDrive", "openworld_menu")})
            if (Contains(tab->name, part)) Report(source);
        return scenes::Unload(tab->name);
    }
    Report("home");
    scenes::Load("Intro");
}

void CampusLevelSelectBackButtonFunction::GoBack()
{
    if (ClosePopup()) return;
    const std::string target = SceneName.empty() ? PreviousScene : SceneName;
    if (target != SceneName::MAIN_SCENE) scenes::Load(target.empty() ? Main_Menu() : target);
}
