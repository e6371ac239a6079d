#include "framework/components/load_scene.h"

#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "engine/input/input.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/game/game_manager.h"

namespace framework
{

SCENE_FIELDS(OnEscapeQuit)
SCENE_FIELDS(OnMouseClickOrTapLoadLevel)
SCENE_FIELDS(OnEscapeLoadLevel)
SCENE_FIELDS(OnMouseClickOrTapLoadScene, SceneName)
SCENE_FIELDS(OnButtonLoadScene, ButtonNames, SceneName)
SCENE_FIELDS(OnEscapeLoadScene, SceneName)

namespace
{
bool WasKeyPressed(std::string_view key) { return DialogManager::AreKeysFree() && input::WasKeyPressed(key); }
bool WasBackPressed() { return DialogManager::AreKeysFree() && input::WasBackPressed(); }
}

void OnMouseClickOrTapLoadScene::RunMethod() { GameManager::LoadSceneWithTransitions(SceneName); }

void OnButtonLoadScene::OnFrame()
{
    if (std::ranges::any_of(ButtonNames, WasKeyPressed)) GameManager::LoadSceneWithTransitions(SceneName);
}

void OnEscapeLoadScene::OnFrame()
{
    if (WasBackPressed()) GameManager::LoadSceneWithTransitions(SceneName);
}

void OnEscapeQuit::OnFrame()
{
    if (WasBackPressed()) Runtime::Get().Quit();
}

void OnMouseClickOrTapLoadLevel::OnCreate()
{
    log::Warning("OnMouseClickOrTapLoadLevel is deprecated and will be removed. Replace it with "
                 "OnMouseClickOrTapLoadScene");
}

void OnEscapeLoadLevel::OnCreate()
{
    log::Warning("OnEscapeLoadLevel is deprecated and will be removed. Replace it with OnEscapeLoadScene");
}

}
