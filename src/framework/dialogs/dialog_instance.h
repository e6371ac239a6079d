// A message or a small screen that lies over all else until the player answers it. See dialog_manager.h.
//
// It stands on the root of a template, whose children it finds by their names:
//
//     Dialog                  what is shown and hidden; may have another name where it is the only child
//       Content               below it: room for what a caller adds; may have an Animator
//     ph_Title                a text; keeps the template's own where the caller has none
//     ph_Image                a picture  }
//     ph_Text, ph_Text2       texts      } hidden where the caller has none
//     OkButton, CancelButton, YesButton, NoButton       wired to DoneOk and so on; shown where they are needed
//     TextButton              hidden; copied for buttons that the template lacks. Other buttons beside it are the
//                             template's own, and go where a caller asks for certain ones
//     LastTextButton          the same for the last of several texts; may be missing
#pragma once

#include "engine/animation/animator.h"
#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/ui/sprite.h"
#include "framework/localisation/localisable.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace framework
{

class DialogInstance;

enum class DialogResultType { Ok, Cancel, Yes, No, Custom };
enum class DialogButtonsType {
    Custom, // those that the template shows by itself
    Ok,
    OkCancel,
    Cancel,
    YesNo,
    Text, // one for each text; its number is the answer
};

// Gets a dialog's answer: {this, &Garage::CarBought}, for as long as the owner is there; or a plain function.
class DialogCallback
{
public:
    using Function = std::function<void(DialogInstance&)>;

    DialogCallback() = default;
    DialogCallback(void (*function)(DialogInstance&)) : function(function) {}
    DialogCallback(Tracked* owner, Function function) : owner(owner), isOwned(true), function(std::move(function)) {}
    template <class T, class Base>
    DialogCallback(T* owner, void (Base::*method)(DialogInstance&))
        : DialogCallback(owner, [owner, method](DialogInstance& dialog) { (owner->*method)(dialog); })
    {
    }
    void operator()(DialogInstance& dialog) const
    {
        if (function && (owner || !isOwned)) function(dialog);
    }

private:
    Ref<Tracked> owner;
    bool isOwned = false;
    Function function;
};

// What a dialog says. Each text is given as it stands or by its key; the key wins.
struct DialogContent
{
    std::string Title, TitleKey;
    std::string Text, TextKey;
    std::string Text2, Text2Key;
    Ref<engine::Sprite> Sprite;
    DialogCallback DoneCallback;
    std::optional<DialogButtonsType> Buttons; // none: Ok for a dialog made for this, else Custom
    std::vector<LocalisableText> ButtonText;  // for Text
    bool DestroyOnClose = true;               // else it is hidden, and may be shown again
};

class DialogInstance : public Component
{
    COMPONENT(DialogInstance)

public:
    bool ShowOnStart = false;
    Ref<Object> Target, Content; // none: found as above
    Ref<Animator> ContentAnimator;

    // How many a player sees, wherever they are.
    static int ShownCount();

    bool IsShown = false;
    DialogCallback DoneCallback;
    DialogResultType DialogResult = DialogResultType::Ok;
    int DialogResultCustom = 0; // with the result Custom
    Ref<Object> CustomContentItem;

    // On top of those that are open. One that is switched off is switched on.
    void Show(const DialogContent& content);
    void Show() { Show({.DestroyOnClose = false}); } // with the template's own texts

    // Answers, and closes. Nothing happens where the dialog is not shown.
    void DoneOk();
    void DoneCancel() { Done(DialogResultType::Cancel); }
    void DoneYes() { Done(DialogResultType::Yes); }
    void DoneNo() { Done(DialogResultType::No); }
    void DoneCustom(int result);
    void Done() { DoneFinished(); } // with the result as it is
    void DoneFinished();
    // Closes this one, then shows the other.
    void SwapTo(DialogInstance* other);

    // What follows in the game's own folders. Ok closes without a network too: else nobody could drive on.
    static inline Event<> ClosedWithOk;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    bool IsVisible() const { return IsShown && Target && Target->IsActive(); }
    void LayOnTop();
    void Done(DialogResultType result);
    Object* Child(std::string_view name) const;
    void Write(std::string_view placeholder, const std::string& text) const;
    void ShowButtons(DialogButtonsType type, const std::vector<LocalisableText>& texts);
    void ShowUsualButtons(DialogButtonsType type);
    void MakeButton(const std::string& text, std::function<void()> press, bool isLast = false);

    static inline std::vector<Ref<DialogInstance>> opened; // the last one lies on top
    bool isDestroyedOnClose = false;
    int order = 0; // of its canvas, as authored
    Ref<DialogInstance> next;
    std::vector<Ref<Object>> madeButtons;
};

}
