/*
 * Holds the game's time while the pause lies over a drive, and lets it go on each way out. The
 * questions about quitting and restarting take the place of the main panel, and their No brings it
 * back. Resume and OpenSettings both end in Leave, which unloads the scene where it lies over
 * another.
 */
#include "older/levels/pause.h"

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "levels/level_data_manager.h"
#include "services/ad_helper.h"
#include "vehicle/drive/driving_hud.h"

using namespace KRVGameConstants;

SCENE_FIELDS(Pause, pausePanel, reallyWantToQuitPanel, reallyWantToRestartPanel, reallyWantToGoToGaragePanel,
             OnClickedLevelHome, sensitivitySlider, CarOnGarageBtn, lhcSelectBtn, lhcSelectedBtn, rhcSelectBtn,
             rhcSelectedBtn, CarUnlockBlip, sfxSlider, musicSlider, quitTextOptions)
SCENE_OPERATIONS(Pause, Resume, Home, LevelSelect, Yes, No, Restart, RestartYes, RestartNo, OpenSettings, AskGoToGarage,
                 GoToGarageYes, GoToGarageNo, ChangeSensitivity, UpdateMusic)

void Pause::OnCreate()
{
    Newest::OnCreate();
    inPause = true;
    time::Hold(*this, 0);
    Show(pausePanel, true);
    if (sensitivitySlider) sensitivitySlider->SetSilently(static_cast<float>(tiltSensitivity()));
    constexpr int Cars = 9;
    const Ref<Sprite> car = resources::Load<Sprite>(std::to_string(random::Int(1, Cars)));
    // Without a picture of that name the button keeps its own.
    if (CarOnGarageBtn && car) CarOnGarageBtn->sprite = car;
}

void Pause::OnDestroy()
{
    // Needed for ways out that pass neither Leave nor Yes, such as GoToGarageYes.
    time::Release(*this);
    Newest::OnDestroy();
}

void Pause::Leave()
{
    time::Release(*this);
    // As the active scene the pause is not unloaded, only its hold on time ends.
    if (scenes::IsLoaded("Pause") && scenes::Active()->name != "Pause") scenes::Unload("Pause");
}

void Pause::Resume()
{
    // OpenSettings leaves inPause set, as the player has not gone back to the drive.
    inPause = false;
    if (const auto hud = DrivingHud::Instance()) hud->ShowOnScreenUI();
    Leave();
}

void Pause::Ask(const Ref<Object>& question, bool asks)
{
    Show(pausePanel, !asks);
    Show(question, asks);
}

void Pause::LevelSelect() { Ask(reallyWantToQuitPanel, true); }

void Pause::Home()
{
    // The question is the same as for the levels; only the flag tells the two apart, and both Yes
    // and No clear it.
    LevelSelect();
    OnClickedLevelHome = true;
}

// Where to, the button says.
void Pause::Yes()
{
    time::Release(*this);
    OnClickedLevelHome = false;
    if (const auto adverts = KRVAdHelper::Instance()) adverts->CheckForInterstitial();
}

void Pause::No()
{
    Ask(reallyWantToQuitPanel, false);
    OnClickedLevelHome = false;
}

void Pause::Restart() { Ask(reallyWantToRestartPanel, true); }
void Pause::RestartNo() { Ask(reallyWantToRestartPanel, false); }

void Pause::RestartYes()
{
    if (!drive::IsFree()) levels::Restart();
}

void Pause::OpenSettings()
{
    scenes::Add("Settings");
    if (const auto hud = DrivingHud::Instance()) hud->HideOnScreenUI();
    // Comes last, since it may unload the scene this object is on.
    Leave();
}

// The fraction is cut off: 7.9 is stored as 7.
void Pause::ChangeSensitivity(float value) { tiltSensitivity() = static_cast<int>(value); }
