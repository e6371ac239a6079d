#include "core/boot/loading_visualiser.h"

#include "core/boot/loading_multiple_scenes.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/scene_requests.h"
#include "framework/localisation/global_localisation.h"
#include "platform/telemetry.h"

using namespace KRVGameConstants;

SCENE_FIELDS(LoadingVisualiser, levelNumber, m_ProgressText, m_ProgressSlider)
SCENE_NEEDS(LoadingVisualiser, m_ProgressSlider)
SCENE_OPERATIONS(LoadingVisualiser, OpenLevelSelect, Destruct)

void LoadingVisualiser::OnCreate()
{
    if (newest) newest->Destruct(); // another level was chosen meanwhile
    newest = this;
    KeepAcrossScenes(Owner());
}

void LoadingVisualiser::OnStart()
{
    if (isNewUser) Stored<bool>{"garage_new_cars", false} = true;
    loads = scenes::LoadInBackground(LoadingMultipleScenes::TakePending(),
                                     {std::begin(PartsOfEveryLevel), std::end(PartsOfEveryLevel)});
    platform::Telemetry().BeginLoading(LevelSceneToLoad);
    if (!levelNumber) return;
    const int number = CurrentLevelNumber();
    levelNumber->SetText(GlobalLocalisation::FormatText("Loading.LevelNumber.Text", {number}));
    if (number == 0 || drive::IsRace() || drive::IsFree()) levelNumber->Owner().Parent()->SetActive(false);
}

void LoadingVisualiser::OnFrame()
{
    progress.SetDone(Done());
    progress.Advance(m_ProgressSlider, m_ProgressText);
    if (!progress.IsFull()) return;
    platform::Telemetry().EndLoading();
    Destruct();
}

float LoadingVisualiser::Done()
{
    constexpr float Arrival = 0.01f; // of the bar: what the level brings once it is there
    float done = 0;
    for (const auto& load : loads)
    {
        if (load->calledOff) return Destruct(), 0; // the player went elsewhere
        if (load->failed)
        {
            log::Error("the level can't be played without its scene \"{}\"", load->scene);
            scenes::Load(Main_Menu());
            return Destruct(), 0;
        }
        done += load->Progress() / static_cast<float>(loads.size());
    }
    return scenes::AreComing() ? done * (1 - Arrival) : 1;
}

void LoadingVisualiser::OpenLevelSelect()
{
    constexpr std::array Menus{MENUSTATE::Campus_Menu, MENUSTATE::FreeDrive_Menu, MENUSTATE::Challenge_Menu};
    const MENUSTATE menu = Menus[static_cast<size_t>(chapterMode.Get())];
    MainMenuState = menu;
    scenes::Load(Main_Menu());
    scenes::Add(EnumName(menu));
    Destruct();
}

void LoadingVisualiser::Destruct() { Destroy(&Owner()); }
