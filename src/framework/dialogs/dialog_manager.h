// Opens dialogs. A scene has one manager; the dialogs that it makes stand below it.
//
//     DialogManager::Show("NoInternetPopup", {.TitleKey = "NoInternetPopup.Title"});
//     DialogManager::Show("", {.Text = "Sell the car?", .DoneCallback = {this, &Garage::Answered},
//                              .Buttons = DialogButtonsType::YesNo});
//
// Templates are the resources Dialog/<name>; without a name, or where there is no such, GeneralMessage serves.
// In a scene without a manager, or where its object is switched off, nothing opens, the log says so, and the answer is none.
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "framework/game/singleton.h"

#include <string>
#include <string_view>
#include <vector>

namespace framework
{

// A template of the scene's own in place of the resource.
struct DialogPrefabOverride
{
    std::string Path;
    Ref<Object> Prefab;
};

// What a caller puts into the content of a dialog: a template, or the resource Dialog/Content/<name>.
struct DialogCustomContent
{
    Ref<Object> Prefab;
    std::string Name;
    int SiblingIndex = 2;                               // -1: behind all else
    Ref<engine::AnimatorController> AnimatorController; // moves the content in place of the dialog's own
};

class DialogManager : public Singleton<DialogManager>
{
    COMPONENT(DialogManager)

public:
    std::vector<DialogPrefabOverride> DialogPrefabOverrides;

    // Open one at once, with an Ok button where the content says nothing of buttons.
    static DialogInstance* Show(std::string_view prefabName, DialogContent content = {});
    static DialogInstance* ShowInfo(DialogContent content);
    static DialogInstance* ShowError(DialogContent content);
    // Only if it has never been shown on this device.
    static DialogInstance* ShowOnce(std::string_view dialogKey, std::string_view prefabName, DialogContent content);

    // Make one that its caller shows.
    static DialogInstance* Create(std::string_view prefabName = "", const DialogCustomContent& custom = {});
    static DialogInstance* Create(const Object& prefab, const DialogCustomContent& custom = {});

    // How many dialogs are open.
    static int Count() { return DialogInstance::ShownCount(); }
    // Whether keys may act on the screen itself: nothing lies over it, and no text is being written.
    static bool AreKeysFree();

    const Object* LoadPrefab(std::string_view path) const;
};

}
