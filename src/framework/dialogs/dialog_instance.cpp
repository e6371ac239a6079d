#include "framework/dialogs/dialog_instance.h"

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/key_binding.h"
#include "engine/ui/text.h"
#include "framework/localisation/localise_components.h"
#include "framework/utilities/game_object_helper.h"

namespace framework
{

using engine::Object;

SCENE_FIELDS(DialogInstance, ShowOnStart, Target, Content, ContentAnimator, CustomContentItem)
SCENE_OPERATIONS(DialogInstance, Show, DoneOk, DoneCancel, DoneYes, DoneNo, DoneCustom, Done, SwapTo)

namespace
{
// A key without a text says nothing.
std::string Said(const std::string& text, const std::string& key)
{
    return key.empty() ? text : GlobalLocalisation::GetText(key).value_or("");
}

void SetText(const Object& on, const std::string& text)
{
    if (auto* own = on.GetInChildren<LocaliseText>(true)) own->Key.clear(); // or the template's text would come back
    if (auto* shown = on.GetInChildren<Text>(true)) shown->SetText(text);
}
}

void DialogInstance::OnCreate()
{
    const std::vector<Object*>& children = Owner().Children();
    if (!Target) Target = children.size() == 1 ? children[0] : Owner().Find("Dialog"); // the root may be called so too
    if (!Target) return log::Error("{}: the dialog has no child \"Dialog\"", Owner().Path());
    if (!Content) Content = Target->Find("Content");
    if (!ContentAnimator && Content) ContentAnimator = Content->Get<Animator>();
    IsShown = Target->IsSwitchedOn();
    if (const auto* canvas = Owner().GetInChildren<Canvas>(true)) order = canvas->order;
}

void DialogInstance::OnStart()
{
    if (ShowOnStart) Show();
}

Object* DialogInstance::Child(std::string_view name) const
{
    return GameObjectHelper::GetChildNamedGameObject(Owner(), name, true);
}

int DialogInstance::ShownCount()
{
    return static_cast<int>(std::ranges::count_if(opened, [](auto& dialog) { return dialog && dialog->IsVisible(); }));
}

void DialogInstance::LayOnTop()
{
    std::erase_if(opened, [this](auto& dialog) { return !dialog || dialog == this; });
    int top = order;
    for (const auto& other : opened)
        if (const auto* canvas = other->IsVisible() ? other->Owner().GetInChildren<Canvas>() : nullptr)
            top = std::max(top, canvas->order + 1);
    if (auto* canvas = Owner().GetInChildren<Canvas>()) canvas->order = top;
    opened.emplace_back(this);
}

void DialogInstance::Show(const DialogContent& content)
{
    Owner().SetActive(true);
    if (!Owner().IsActive())
        return log::Error("{}: the dialog can't be seen, because an object above it is switched off", Owner().Path());
    LayOnTop();
    DoneCallback = content.DoneCallback;
    isDestroyedOnClose = content.DestroyOnClose;
    IsShown = true;
    DialogResult = DialogResultType::Ok;

    const std::string title = Said(content.Title, content.TitleKey);
    if (!title.empty()) Write("ph_Title", title);
    if (Object* image = Child("ph_Image"))
    {
        image->SetActive(content.Sprite != nullptr);
        if (auto* shown = image->Get<Image>(); shown && content.Sprite) shown->SetSprite(content.Sprite);
    }
    Write("ph_Text", Said(content.Text, content.TextKey));
    Write("ph_Text2", Said(content.Text2, content.Text2Key));
    ShowButtons(content.Buttons.value_or(DialogButtonsType::Custom), content.ButtonText);
    if (Target) Target->SetActive(true);
}

void DialogInstance::Write(std::string_view placeholder, const std::string& text) const
{
    Object* object = Child(placeholder);
    if (!object) return;
    object->SetActive(!text.empty());
    if (!text.empty()) SetText(*object, text);
}

// ---- Buttons

void DialogInstance::ShowButtons(DialogButtonsType type, const std::vector<LocalisableText>& texts)
{
    for (const auto& made : std::exchange(madeButtons, {}))
    {
        if (made) made->SetActive(false); // it stays to the end of the frame
        Destroy(made.Get());
    }
    if (type == DialogButtonsType::Custom) return;
    if (const Object* text = Child("TextButton"))
        for (Object* other : text->Parent()->Children())
            if (other->Get<Button>()) other->SetActive(false);
    ShowUsualButtons(type);
    if (type != DialogButtonsType::Text) return;
    for (int i = 0; i < static_cast<int>(texts.size()); ++i)
        MakeButton(
            texts[i].GetValue(), [this, i] { DoneCustom(i); }, i + 1 == std::ssize(texts));
    if (!madeButtons.empty()) madeButtons[0]->GetInChildren<Button>()->Owner().Add<KeyBinding>().keys = {"Escape"};
}

void DialogInstance::ShowUsualButtons(DialogButtonsType type)
{
    struct Ready
    {
        const char* child;
        const char* key;
        void (DialogInstance::*done)();
        std::initializer_list<DialogButtonsType> types;
    };
    using enum DialogButtonsType;
    static const Ready all[] = {
        {"OkButton", "Button.Ok", &DialogInstance::DoneOk, {Ok, OkCancel}},
        {"CancelButton", "Button.Cancel", &DialogInstance::DoneCancel, {Cancel, OkCancel}},
        {"YesButton", "Button.Yes", &DialogInstance::DoneYes, {YesNo}},
        {"NoButton", "Button.No", &DialogInstance::DoneNo, {YesNo}},
    };
    auto isNeeded = [&](const Ready& one) { return std::ranges::find(one.types, type) != one.types.end(); };
    // Where the template lacks one of two, both are made, so that they look alike.
    const bool hasAll = std::ranges::all_of(all, [&](const Ready& one) { return !isNeeded(one) || Child(one.child); });
    for (const Ready& one : all)
    {
        if (Object* ready = Child(one.child)) ready->SetActive(hasAll && isNeeded(one));
        if (!hasAll && isNeeded(one))
            MakeButton(GlobalLocalisation::GetTextOrKey(one.key), [this, done = one.done] { (this->*done)(); });
    }
    // Escape presses the button that leaves all as it is: the first of several texts, and Ok only where there is no other.
    Object* ok = Child("OkButton");
    if (auto* key = ok ? ok->Get<KeyBinding>() : nullptr)
        key->keys = type == Ok ? std::vector<std::string>{"Return", "Escape"} : std::vector<std::string>{"Return"};
}

void DialogInstance::MakeButton(const std::string& text, std::function<void()> press, bool isLast)
{
    Object* original = isLast ? Child("LastTextButton") : nullptr;
    if (!original) original = Child("TextButton");
    if (!original) return log::Error("{}: there is no \"TextButton\" to make \"{}\" from", Owner().Path(), text);
    Object& made = Instantiate(*original, original->Parent());
    madeButtons.emplace_back(made);
    SetText(made, text);
    made.SetActive(true);
    if (auto* button = made.GetInChildren<Button>(true)) button->clicked.Add(this, std::move(press));
}

// ---- Closing

void DialogInstance::DoneOk()
{
    if (!IsShown) return;
    Done(DialogResultType::Ok);
    ClosedWithOk();
}

void DialogInstance::DoneCustom(int result)
{
    DialogResultCustom = result;
    Done(DialogResultType::Custom);
}

void DialogInstance::Done(DialogResultType result)
{
    DialogResult = result;
    Done();
}

void DialogInstance::DoneFinished()
{
    if (!IsShown) return;
    std::exchange(DoneCallback, {})(*this); // it may close this dialog too
    if (Target) Target->SetActive(false);
    if (isDestroyedOnClose) Destroy(&Owner());
    IsShown = false;
    if (DialogInstance* swap = std::exchange(next, nullptr)) swap->Show();
}

void DialogInstance::SwapTo(DialogInstance* other)
{
    if (!IsShown) return;
    next = other;
    Done();
}

}
