// A text field that the player writes into. A touch puts the keyboard to it and the caret where the finger is; a drag,
// Shift with the arrow keys or Ctrl+A select. Return, Escape or a touch elsewhere take the keyboard away.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/box.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"

#include <string>

namespace engine
{

class InputField : public Control
{
    COMPONENT(InputField)

public:
    enum class Accepts { Anything, Number, Email };

    std::string text;       // as it begins; from then on SetText
    int characterLimit = 0; // 0: none
    Accepts accepts = Accepts::Anything;
    bool severalLines = false; // Return begins a new one
    Ref<Text> label;           // shows what was written, in a window that it slides along behind
    Ref<Object> placeholder;   // shown while there is nothing
    Ref<Object> focusMark;     // shown while it has the keyboard
    Ref<Box> caret;            // a thin line beside the label in the tree; blinks where the next letter goes
    Color selectionColor{0.18f, 0.5f, 1, 0.3f};
    Event<std::string> changed;   // with every letter
    Event<std::string> submitted; // Return was pressed, or the field was left

    void SetText(std::string_view to); // raises changed, as writing does
    void SetSilently(std::string_view to);
    bool IsFocused() const { return IsSelected(); }
    void SelectAll();

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;

    void TakeKeys();
    void MoveCaret();
    void Write(std::u32string letters);
    void EraseSelection();
    bool Fits(char32_t letter) const;
    void Submit();

    size_t LetterAt(Vector2 point) const; // in the label's own space
    Vector2 PlaceOfCaret() const;
    void Show();
    void ShowCaret();

    std::u32string letters;           // of the text
    size_t caretAt = 0, anchorAt = 0; // what lies between them is selected
    float blink = 0;
    bool wasFocused = false;
};

}
