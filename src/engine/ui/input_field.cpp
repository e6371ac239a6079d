#include "engine/ui/input_field.h"

#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/interface.h"

namespace engine
{

SCENE_FIELDS(InputField, text, characterLimit, accepts, severalLines, label, placeholder, focusMark, caret,
             selectionColor, changed, submitted)
SCENE_NEEDS(InputField, label)
SCENE_OPERATIONS(InputField, SetText, SetSilently, SelectAll)

void InputField::OnEnable()
{
    SetSilently(text);
    Show();
}

void InputField::OnDisable()
{
    Control::OnDisable();
    if (std::exchange(wasFocused, false)) submitted(text);
}

void InputField::SetSilently(std::string_view to)
{
    letters = text::Decode(to);
    text = to;
    caretAt = anchorAt = letters.size();
    Show();
}

void InputField::SetText(std::string_view to)
{
    if (text == to) return;
    SetSilently(to);
    changed(text);
}

void InputField::SelectAll()
{
    anchorAt = 0;
    caretAt = letters.size();
}

// ---- fingers

size_t InputField::LetterAt(Vector2 point) const
{
    const Rect area = label->Get<Box>()->Area();
    const TextLayout& layout = label->LayOut(area.Size());
    const Vector2 at = point - Vector2(area.x, area.y + area.height + label->TopOf(area.height));
    auto distance = [&](size_t index) {
        const Vector2 way = layout.CaretAt(static_cast<uint32_t>(index)) - at;
        return std::abs(way.x) + std::abs(way.y + label->size * 0.35f) * 100; // the line counts first
    };
    size_t nearest = 0;
    for (size_t i = 1; i <= letters.size(); ++i)
        if (distance(i) < distance(nearest)) nearest = i;
    return nearest;
}

void InputField::OnPointerDown(const Pointer& pointer)
{
    Control::OnPointerDown(pointer);
    if (!label || !IsInteractable()) return;
    caretAt = anchorAt = LetterAt(label->Get<Box>()->FromScreen(pointer.position));
    blink = 0;
}

void InputField::OnDrag(const Pointer& pointer)
{
    if (!label || !IsInteractable()) return;
    const Box* box = label->Get<Box>();
    const Vector2 at = box->FromScreen(pointer.position);
    // A finger that trembles selects nothing.
    const bool isMeant = glm::distance(at, box->FromScreen(pointer.pressPosition)) > label->size / 3;
    if (isMeant || caretAt != anchorAt) caretAt = LetterAt(at);
}

// ---- keys

bool InputField::Fits(char32_t letter) const
{
    if (letter < ' ') return letter == '\n' && severalLines;
    if (accepts == Accepts::Number) return (letter >= '0' && letter <= '9') || letter == '.' || letter == '-';
    return accepts == Accepts::Anything || letter != ' ';
}

void InputField::EraseSelection()
{
    const size_t begin = std::min(caretAt, anchorAt);
    letters.erase(begin, std::max(caretAt, anchorAt) - begin);
    caretAt = anchorAt = begin;
}

void InputField::Write(std::u32string written)
{
    std::erase_if(written, [&](char32_t letter) { return !Fits(letter); });
    if (written.empty()) return;
    EraseSelection();
    if (characterLimit > 0)
        written.resize(std::min(written.size(), characterLimit - std::min<size_t>(letters.size(), characterLimit)));
    letters.insert(caretAt, written);
    anchorAt = caretAt += written.size();
}

void InputField::MoveCaret()
{
    using input::IsKeyDown, input::WasKeyTyped;
    const bool selects = IsKeyDown("Left Shift") || IsKeyDown("Right Shift");
    const size_t first = std::min(caretAt, anchorAt), last = std::max(caretAt, anchorAt);
    const bool leaves = first != last && !selects; // the selection, towards one of its ends
    std::optional<size_t> to;
    if (WasKeyTyped("Left")) to = leaves ? first : std::max<size_t>(caretAt, 1) - 1;
    if (WasKeyTyped("Right")) to = leaves ? last : std::min(caretAt + 1, letters.size());
    if (WasKeyTyped("Home")) to = 0;
    if (WasKeyTyped("End")) to = letters.size();
    if (severalLines)
        for (const char* key : {"Up", "Down"})
            if (WasKeyTyped(key))
                to = LetterAt(PlaceOfCaret() + Vector2(0, label->size * (*key == 'U' ? 1.6f : -0.9f)));
    if (!to) return;
    caretAt = *to;
    if (!selects) anchorAt = caretAt;
}

void InputField::TakeKeys()
{
    using input::IsKeyDown, input::WasKeyTyped;
    if (!input::TypedText().empty()) Write(text::Decode(input::TypedText()));
    if (severalLines && WasKeyTyped("Return")) Write(U"\n");
    const bool back = WasKeyTyped("Backspace"), forward = WasKeyTyped("Delete");
    if ((back || forward) && caretAt == anchorAt)
        anchorAt = back ? std::max<size_t>(caretAt, 1) - 1 : std::min(caretAt + 1, letters.size());
    if (back || forward) EraseSelection();
    MoveCaret();
    if (WasKeyTyped("A") && (IsKeyDown("Left Ctrl") || IsKeyDown("Right Ctrl"))) SelectAll();
}

void InputField::Submit()
{
    if (IsFocused()) ui::Select(nullptr);
    wasFocused = false;
    anchorAt = caretAt;
    Show();
    submitted(text);
}

// Late, so that the key which ends the writing does nothing else in this frame.
void InputField::OnLateFrame()
{
    if (!IsFocused() || !IsInteractable())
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
    ShowCaret();
    if (hasChanged) changed(text);
    if ((input::WasKeyPressed("Return") && !severalLines) || input::WasKeyPressed("Escape")) Submit();
}

// ---- what is seen

void InputField::Show()
{
    const bool focused = IsFocused();
    if (label)
    {
        label->text = text;
        label->richText = false;
        label->wrap = severalLines;
        label->marked = {static_cast<uint32_t>(std::min(caretAt, anchorAt)),
                         static_cast<uint32_t>(focused ? std::max(caretAt, anchorAt) : 0), selectionColor};
    }
    if (placeholder) placeholder->SetActive(text.empty());
    if (focusMark) focusMark->SetActive(focused);
    if (caret && !focused) caret->Owner().SetActive(false);
}

Vector2 InputField::PlaceOfCaret() const
{
    const Rect area = label->Get<Box>()->Area();
    const Vector2 at = label->LayOut(area.Size()).CaretAt(static_cast<uint32_t>(caretAt));
    return {area.x + at.x, area.y + area.height + label->TopOf(area.height) + at.y};
}

void InputField::ShowCaret()
{
    if (!label) return;
    Box* box = label->Get<Box>();
    const Rect window = box->Owner().Parent()->GetInParents<Box>()->Area();
    // What is too long slides along behind its window, so that the caret stays in sight.
    const Vector2 at = Vector2(box->Owner().LocalPosition()) + PlaceOfCaret();
    const Vector2 text = label->LayOut(box->Size()).Size(), room = window.Size();
    const float above = label->size * 0.9f, below = label->size * 0.3f;
    Vector2 move = glm::max(Vector2(window.x, window.y) - at + Vector2(0, below), Vector2(0)) +
                   glm::min(Vector2(window.x, window.y) + room - at - Vector2(0, above), Vector2(0));
    for (int axis : {0, 1})
        if (text[axis] <= room[axis]) move[axis] = -box->position[axis];
    box->position += move;
    if (!caret) return;
    caret->anchors = {};
    caret->pivot = Vector2(0.5f, 0.25f);
    caret->position = at + move - window.Center();
    caret->Owner().SetActive(std::fmod(blink, 1.0f) < 0.5f);
}

}
