#include "framework/dialogs/dialog_manager.h"

#include "engine/core/log.h"
#include "engine/ui/backdrop.h"
#include "engine/ui/interface.h"
#include "framework/game/game_manager.h"
#include "framework/preferences/preferences_factory.h"

namespace framework
{

using engine::Object;

SCENE_FIELDS(DialogPrefabOverride, Path, Prefab)
SCENE_FIELDS(DialogManager, DialogPrefabOverrides)
SCENE_OPERATIONS(DialogManager, Show) // of a template by its name

namespace
{
constexpr std::string_view DefaultPrefab = "GeneralMessage";

DialogManager* Ready(std::string_view dialog)
{
    DialogManager* manager = DialogManager::Instance();
    if (manager && manager->Owner().IsActive()) return manager;
    log::Error("The dialog \"{}\" can't open: {}", dialog,
               manager ? manager->Owner().Path() + " is switched off" : "the scene has no DialogManager");
    return nullptr;
}
}

bool DialogManager::AreKeysFree() { return Count() == 0 && !engine::Backdrop::IsUp() && !engine::ui::IsWriting(); }

const Object* DialogManager::LoadPrefab(std::string_view path) const
{
    for (const DialogPrefabOverride& one : DialogPrefabOverrides)
        if (one.Path == path && one.Prefab) return one.Prefab;
    return GameManager::LoadResource<Object>("Dialog/" + std::string(path));
}

DialogInstance* DialogManager::Create(std::string_view prefabName, const DialogCustomContent& custom)
{
    const DialogManager* manager = Ready(prefabName);
    if (!manager) return nullptr;
    const Object* prefab = prefabName.empty() ? nullptr : manager->LoadPrefab(prefabName);
    if (!prefab) prefab = manager->LoadPrefab(DefaultPrefab);
    if (prefab) return Create(*prefab, custom);
    log::Error("There is no dialog \"{}\"", prefabName);
    return nullptr;
}

DialogInstance* DialogManager::Create(const Object& prefab, const DialogCustomContent& custom)
{
    DialogManager* manager = Ready(prefab.name);
    if (!manager) return nullptr;
    Object& made = Instantiate(prefab, &manager->Owner());
    auto* dialog = made.Get<DialogInstance>();
    if (!dialog)
    {
        log::Error("The template \"{}\" is no dialog", prefab.name);
        Destroy(&made);
        return nullptr;
    }
    const Object* content = custom.Prefab;
    if (!content && !custom.Name.empty()) content = manager->LoadPrefab("Content/" + custom.Name);
    if (content && dialog->Content)
    {
        Object& item = Instantiate(*content, dialog->Content, [&](Object& copy) { copy.name = content->name; });
        if (custom.SiblingIndex >= 0) item.SetSiblingIndex(custom.SiblingIndex);
        dialog->CustomContentItem = item;
    }
    if (custom.AnimatorController && dialog->ContentAnimator)
        dialog->ContentAnimator->controller = custom.AnimatorController;
    return dialog;
}

DialogInstance* DialogManager::Show(std::string_view prefabName, DialogContent content)
{
    DialogInstance* dialog = Create(prefabName);
    if (!content.Buttons) content.Buttons = DialogButtonsType::Ok;
    if (dialog) dialog->Show(content);
    return dialog;
}

DialogInstance* DialogManager::ShowInfo(DialogContent content)
{
    content.TitleKey = "GeneralMessage.Info.Title";
    return Show("", std::move(content));
}

DialogInstance* DialogManager::ShowError(DialogContent content)
{
    content.TitleKey = "GeneralMessage.Error.Title";
    return Show("", std::move(content));
}

DialogInstance* DialogManager::ShowOnce(std::string_view dialogKey, std::string_view prefabName, DialogContent content)
{
    const std::string key = "GeneralMessage." + std::string(dialogKey);
    if (PreferencesFactory::GetInt(key) != 0) return nullptr;
    DialogInstance* dialog = Show(prefabName, std::move(content));
    if (!dialog) return nullptr;
    PreferencesFactory::SetInt(key, 1);
    PreferencesFactory::Save();
    return dialog;
}

}
