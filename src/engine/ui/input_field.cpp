#include "engine/ui/input_field.h"

#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"

namespace engine
{

SCENE_FIELDS(InputField, text, characterLimit, accepts, severalLines, label, placeholder, caret, changed, submitted)
SCENE_NEEDS(InputField, label)
SCENE_OPERATIONS(InputField, SetText, SetSilently)

void InputField::SetSilently(std::string_view to)
{
    text = to;
    letters = text::Decode(to);
    caretAt = letters.size();
    Show();
}

void InputField::SetText(std::string_view to)
{
    if (text == to) return;
    SetSilently(to);
    changed(text);
}

void InputField::Show()
{
    if (letters.empty() && !text.empty()) SetSilently(text);
    if (label)
    {
        label->text = text;
        label->richText = false;
        label->wrap = severalLines;
    }
    if (placeholder) placeholder->SetActive(text.empty());
    if (caret) caret->Owner().SetActive(IsFocused());
}

void InputField::OnPointerClick(const Pointer& pointer)
{
    if (!label || !IsInteractable()) return;
    const Box* box = label->Get<Box>();
    const Rect area = box->Area();
    const TextLayout& layout = label->LayOut(area.Size());
    const Vector2 at =
        box->FromScreen(pointer.position) - Vector2(area.x, area.y + area.height + label->TopOf(area.height));
    auto distance = [&](size_t index) {
        const Vector2 way = layout.CaretAt(static_cast<uint32_t>(index)) - at;
        return std::abs(way.x) + std::abs(way.y + label->size / 2) * 100; // the line counts first
    };
    for (size_t i = caretAt = 0; i <= letters.size(); ++i)
        if (distance(i) < distance(caretAt)) caretAt = i;
    blink = 0;
}

bool InputField::Fits(char32_t letter) const
{
    if (letter < ' ') return letter == '\n' && severalLines;
    if (accepts == Accepts::Number) return (letter >= '0' && letter <= '9') || letter == '.' || letter == '-';
    return accepts == Accepts::Anything || letter != ' ';
}

void InputField::Write(std::u32string written)
{
    std::erase_if(written, [&](char32_t letter) { return !Fits(letter); });
    if (characterLimit > 0)
        written.resize(std::min(written.size(), characterLimit - std::min<size_t>(letters.size(), characterLimit)));
    if (written.empty()) return;
    letters.insert(caretAt, written);
    caretAt += written.size();
}

void InputField::TakeKeys()
{
    using input::WasKeyTyped;
    if (!input::TypedText().empty()) Write(text::Decode(input::TypedText()));
    if (severalLines && WasKeyTyped("Return")) Write(U"\n");
    if (WasKeyTyped("Backspace") && caretAt > 0) letters.erase(--caretAt, 1);
    if (WasKeyTyped("Delete") && caretAt < letters.size()) letters.erase(caretAt, 1);
    if (WasKeyTyped("Left") && caretAt > 0) --caretAt;
    if (WasKeyTyped("Right") && caretAt < letters.size()) ++caretAt;
    if (WasKeyTyped("Home")) caretAt = 0;
    if (WasKeyTyped("End")) caretAt = letters.size();
}

void InputField::Submit()
{
    if (IsFocused()) ui::Select(nullptr);
    wasFocused = false;
    submitted(text);
}

void InputField::OnFrame()
{
    const bool focused = IsFocused() && IsInteractable();
    if (!focused)
    {
        if (wasFocused) Submit();
        return Show();
    }
    wasFocused = true;
    const size_t before = caretAt;
    TakeKeys();
    std::string now = text::Encode(letters);
    const bool hasChanged = now != text;
    text = std::move(now);
    blink = hasChanged || caretAt != before ? 0 : blink + time::RealDelta();
    Show();
    PlaceCaret();
    if (hasChanged) changed(text);
    if ((input::WasKeyPressed("Return") && !severalLines) || input::WasKeyPressed("Escape")) Submit();
}

void InputField::PlaceCaret()
{
    if (!label || !caret) return;
    Box* box = label->Get<Box>();
    const Rect area = box->Area();
    const TextLayout& layout = label->LayOut(area.Size());
    const Vector2 at = layout.CaretAt(static_cast<uint32_t>(caretAt));
    caret->anchors = {{0, 1}, {0, 1}};
    caret->pivot = Vector2(0.5f, 0.25f);
    caret->position = {at.x, at.y + label->TopOf(area.height)};
    caret->Owner().SetActive(std::fmod(blink, 1.0f) < 0.5f);
    // A long line slides along under its window so that the caret stays in sight.
    const Rect window = box->Owner().Parent()->Get<Box>()->Area();
    const float x = box->Owner().LocalPosition().x + area.x + at.x;
    if (layout.Size().x <= area.width)
        box->position.x = 0;
    else if (x > window.x + window.width)
        box->position.x -= x - window.x - window.width;
    else if (x < window.x)
        box->position.x += window.x - x;
}

}
