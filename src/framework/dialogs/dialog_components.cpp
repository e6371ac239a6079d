#include "framework/dialogs/dialog_components.h"

#include "framework/dialogs/dialog_manager.h"
#include "framework/items/level_manager.h"
#include "framework/utilities/game_object_helper.h"

namespace framework
{

SCENE_FIELDS(ShowDialogOnce, DialogKey, PrefabName, TitleKey, TextKey, Text2Key, Sprite)
SCENE_OPERATIONS(DialogCallbackShowButtons, ShowDialogButtons)
SCENE_FIELDS(OnButtonClickPauseLevel, TimeScale)
SCENE_FIELDS(OnButtonClickSwapDialogInstance, Source, Target)
SCENE_NEEDS(OnButtonClickSwapDialogInstance, Source, Target)
SCENE_FIELDS(OnMouseClickOrTapSwapDialogInstance, Source, Target)
SCENE_NEEDS(OnMouseClickOrTapSwapDialogInstance, Source, Target)

void ShowDialogOnce::OnStart()
{
    DialogManager::ShowOnce(DialogKey, PrefabName,
                            {.TitleKey = TitleKey, .TextKey = TextKey, .Text2Key = Text2Key, .Sprite = Sprite});
}

void DialogCallbackShowButtons::ShowDialogButtons()
{
    Object* panel = GameObjectHelper::GetParentNamedGameObject(Owner(), "Panel");
    Object* button = panel ? GameObjectHelper::GetChildNamedGameObject(*panel, "OkButton", true) : nullptr;
    if (button) button->SetActive(true);
}

void OnButtonClickPauseLevel::OnClick()
{
    // The summary of a finished level is about to come, with a pause of its own.
    LevelManager* level = LevelManager::Instance();
    if (level && !level->IsLevelFinished) level->PauseLevel(true, TimeScale);
}

void OnButtonClickSwapDialogInstance::OnClick()
{
    if (Source) Source->SwapTo(Target);
}

bool OnMouseClickOrTapSwapDialogInstance::IsListening() const
{
    return Source && Source->IsShown && DialogManager::Count() <= 1;
}

void OnMouseClickOrTapSwapDialogInstance::RunMethod() { Source->SwapTo(Target); }

}
