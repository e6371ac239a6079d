#include "framework/components/load_scene.h"

#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "engine/input/input.h"
#include "framework/game/game_manager.h"

namespace framework
{

SCENE_FIELDS(OnMouseClickOrTapLoadScene, SceneName)
SCENE_FIELDS(OnButtonLoadScene, ButtonNames, SceneName)
SCENE_FIELDS(OnEscapeLoadScene, SceneName)

void OnMouseClickOrTapLoadScene::RunMethod() { GameManager::LoadSceneWithTransitions(SceneName); }

void OnButtonLoadScene::OnFrame()
{
    if (std::ranges::any_of(ButtonNames, engine::input::WasKeyPressed))
        GameManager::LoadSceneWithTransitions(SceneName);
}

void OnEscapeLoadScene::OnFrame()
{
    if (engine::input::WasBackPressed()) GameManager::LoadSceneWithTransitions(SceneName);
}

void OnEscapeQuit::OnFrame()
{
    if (engine::input::WasBackPressed()) engine::Runtime::Get().Quit();
}

void OnMouseClickOrTapLoadLevel::OnCreate()
{
    engine::log::Warning("OnMouseClickOrTapLoadLevel is deprecated and will be removed. Replace it with "
                         "OnMouseClickOrTapLoadScene");
}

void OnEscapeLoadLevel::OnCreate()
{
    engine::log::Warning("OnEscapeLoadLevel is deprecated and will be removed. Replace it with OnEscapeLoadScene");
}

}
