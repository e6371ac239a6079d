// A line of text that the player writes. A tap puts the keyboard to it; Return, Escape or a tap elsewhere
// takes it away.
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
    bool severalLines = false;    // Return begins a new one
    Ref<Text> label;              // shows what was written
    Ref<Object> placeholder;      // shown while there is nothing
    Ref<Box> caret;               // a thin line below the label in the tree; blinks where the next letter goes
    Event<std::string> changed;   // with every letter
    Event<std::string> submitted; // Return was pressed, or the field was left

    const std::string& Written() const { return text; }
    void SetText(std::string_view to); // raises changed, as writing does
    void SetSilently(std::string_view to);
    bool IsFocused() const { return IsSelected(); }

private:
    void OnEnable() override { Show(); }
    void OnFrame() override;
    void OnPointerClick(const Pointer& pointer) override;
    void TakeKeys();
    void Write(std::u32string letters);
    bool Fits(char32_t letter) const;
    void Submit();
    void Show();
    void PlaceCaret();

    std::u32string letters; // of the text
    size_t caretAt = 0;
    float blink = 0;
    bool wasFocused = false;
};

}
