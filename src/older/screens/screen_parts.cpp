#include "older/screens/screen_parts.h"

#include "core/state/device.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/audio/audio.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/storage/preferences.h"
#include "levels/level_data_manager.h"

SCENE_FIELDS(ManualGearToggle)
SCENE_FIELDS(DistableMinimapFTUE)
SCENE_OPERATIONS(DistableMinimapFTUE, DisableFTUE, Finish)
SCENE_FIELDS(EnableOnStarWon, star1, star2, star3)
SCENE_NEEDS(EnableOnStarWon, star1, star2, star3)
SCENE_FIELDS(EnableOnChapterUnlocked, ConditionMetGameObject, ConditionNotMetGameObject, _gameModeToCheck)
SCENE_FIELDS(ControlEngineVolume)
SCENE_FIELDS(OnButtonClickMoreGames)
SCENE_FIELDS(NewIconBlip, Key, tapcounter, tapCount)
SCENE_OPERATIONS(NewIconBlip, UpdateBlip)
SCENE_FIELDS(OnButtonClickLoadSceneAdditive, SceneName)
SCENE_FIELDS(EnableDisableObjectsFTUE, FTUEKey, ObjectsToEnable, ObjectsToDisable)
SCENE_FIELDS(TickmarkScript)
SCENE_OPERATIONS(TickmarkScript, showTickMark, Hide)

using namespace KRVGameConstants;

void EnableOnStarWon::OnEnable()
{
    star1->SetActive(driveResult.currentStarCount > 0);
    star2->SetActive(driveResult.currentStarCount > 1);
    star3->SetActive(driveResult.currentStarCount > 2);
}

bool EnableOnChapterUnlocked::IsConditionMet()
{
    const World* world = WorldOf(_gameModeToCheck);
    return world && world->IsUnlocked;
}

void ControlEngineVolume::OnCreate()
{
    for (auto* source : Owner().GetAll<AudioSource>()) source->volume = EngineVolume;
}

void OnButtonClickMoreGames::OnClick()
{
    MainMenuState = MENUSTATE::MoreGames_Menu;
    scenes::Load(Main_Menu());
}

void NewIconBlip::OnEnable()
{
    if (auto* badge = Get<engine::Group>()) badge->opacity = preferences::Has(Key) ? 0 : 1;
}

void NewIconBlip::UpdateBlip()
{
    preferences::SetInt(Key, tapcounter);
    preferences::Save();
    OnEnable();
}

void OnButtonClickLoadSceneAdditive::OnClick() { scenes::Add(SceneName); }

void EnableDisableObjectsFTUE::OnEnable()
{
    if (preferences::Has(FTUEKey)) return;
    for (const auto& object : ObjectsToEnable) object->SetActive(true);
    for (const auto& object : ObjectsToDisable) object->SetActive(false);
    preferences::SetInt(FTUEKey, 1);
    preferences::Save();
}

void TickmarkScript::showTickMark()
{
    constexpr float Shown = 2; // seconds
    Owner().SetActive(true);
    CancelCall("Hide");
    CallLater("Hide", Shown);
}
