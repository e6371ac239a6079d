#include "framework/buttons/button_actions.h"

#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "framework/game/game_manager.h"

namespace framework
{

SCENE_FIELDS(OnButtonClickExit)
SCENE_FIELDS(OnButtonClickLoadUrl, AndroidUrl, DesktopUrl, IOsUrl)
SCENE_FIELDS(OnButtonClickLoadScene, SceneName)

void OnButtonClickExit::OnClick() { Runtime::Get().Quit(); }

void OnButtonClickLoadUrl::OnClick() { app::OpenWebPage(AndroidUrl); }

void OnButtonClickLoadScene::OnClick()
{
    // The screens after a level lie, as a second scene, over the one that was played.
    const std::string& active = scenes::Active()->name;
    const auto& loaded = scenes::All();
    if (loaded.size() > 1 && (active.find("GameOver") != active.npos || active.find("InterimScreen") != active.npos))
        scenes::Unload(loaded[1]->name);
    Leaving(SceneName);
    GameManager::LoadSceneWithTransitions(SceneName);
}

}
