// Small components that open, change and follow dialogs.
#pragma once

#include "framework/buttons/on_button_click.h"
#include "framework/dialogs/dialog_instance.h"
#include "framework/dialogs/on_mouse_click_or_tap.h"

#include <string>

namespace framework
{

// Greets the player, once. See DialogManager::ShowOnce.
class ShowDialogOnce : public Component
{
    COMPONENT(ShowDialogOnce)

public:
    std::string DialogKey, PrefabName;
    std::string TitleKey, TextKey, Text2Key;
    Ref<engine::Sprite> Sprite;

private:
    void OnStart() override;
};

// On the content of a dialog: its animation shows the Ok button when it has played.
class DialogCallbackShowButtons : public Component
{
    COMPONENT(DialogCallbackShowButtons)

public:
    void ShowDialogButtons();
};

class OnButtonClickPauseLevel : public OnButtonClick
{
    COMPONENT(OnButtonClickPauseLevel)

public:
    float TimeScale = 0;

private:
    void OnClick() override;
};

// Closes one dialog and then shows the other; nothing while the first is not open.
class OnButtonClickSwapDialogInstance : public OnButtonClick
{
    COMPONENT(OnButtonClickSwapDialogInstance)

public:
    Ref<DialogInstance> Source, Target;

private:
    void OnClick() override;
};

// The same at a tap anywhere, as long as no other dialog lies above the first.
class OnMouseClickOrTapSwapDialogInstance : public OnMouseClickOrTap
{
    COMPONENT(OnMouseClickOrTapSwapDialogInstance)

public:
    Ref<DialogInstance> Source, Target;

private:
    bool IsListening() const override;
    void RunMethod() override;
};

}
