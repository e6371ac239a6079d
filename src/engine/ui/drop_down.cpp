/*
 * The value is an index into options, kept in range by SetSilently, which each change goes through
 * and which also refreshes the label. Open builds a layer on the canvas with a catcher for taps
 * and a copy of the list above it; FillList then makes one toggle per option. A tapped toggle sets
 * the value and closes, and Close destroys the whole layer.
 */
#include "engine/ui/drop_down.h"

#include "engine/ui/backdrop.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface.h"
#include "engine/ui/key_binding.h"

namespace engine
{

SCENE_FIELDS(DropDown, options, value, label, list, changed)
SCENE_NEEDS(DropDown, label, list)
SCENE_OPERATIONS(DropDown, SetValue, SetSilently, Open, Close)

void DropDown::SetValue(int index)
{
    const int before = value;
    SetSilently(index);
    if (value != before) changed(value);
}

void DropDown::SetSilently(int index)
{
    // With 3 options an index of 7 becomes 2; without options the value is 0. Show relies on this
    // when it reads options[value].
    value = Clamp(index, 0, std::max(0, static_cast<int>(options.size()) - 1));
    Show();
}

void DropDown::SetOptions(std::vector<std::string> texts)
{
    options = std::move(texts);
    SetSilently(value);
}

void DropDown::Show()
{
    if (label) label->text = options.empty() ? "" : options[value];
}

void DropDown::OnDisable()
{
    Control::OnDisable();
    // The open list hangs below the canvas, not below this control, so it would stay behind.
    Close();
}

void DropDown::OnPointerClick(const Pointer&)
{
    if (IsInteractable()) Open();
}

namespace
{
void KeepInside(Box& list, const Rect& room)
{
    constexpr float Margin = 24;
    ui::UpdateLayout(); // only now it is as high as its entries
    const Rect area = list.Area();
    const float bottom = list.Owner().LocalPosition().y + area.y, top = bottom + area.height;
    // Raises the list to the lower margin, then lowers it by what its raised top exceeds. In a
    // room from 0 to 1000, a list 300 high with its bottom at 800 comes down by 124. One too high
    // for the room keeps its top inside.
    list.position.y += std::max(0.0f, room.y + Margin - bottom);
    list.position.y -= std::max(0.0f, std::max(top, room.y + Margin + area.height) - (room.y + room.height - Margin));
}
}

// The list lies over the whole canvas, with something behind it that catches the taps beside it.
void DropDown::Open()
{
    Canvas* canvas = Canvas::Of(Owner());
    const Box* place = list ? list->Get<Box>() : nullptr;
    if (IsOpen() || !canvas || !place) return;
    Object& behind = CreateObject("Open list", &canvas->Owner());
    behind.Add<Box>().anchors = *Anchors::Named("Stretch");
    behind.Get<Box>()->fromRight = place->IsTurned();
    behind.Add<Backdrop>(); // the way back closes the list, not the screen
    // Made before the list, so it lies beneath it and gets only the taps that miss the list.
    Object& beside = CreateObject("Beside", &behind);
    beside.Add<Box>().anchors = *Anchors::Named("Stretch");
    beside.Add<Image>().color.a = 0;
    beside.Add<Button>().clicked.Add(this, &DropDown::Close);
    beside.Add<KeyBinding>().keys = {"Escape"};
    opened = behind;

    const Vector2 size = place->Size(), pivot = place->Pivot(),
                  corner = behind.Get<Box>()->FromScreen(place->ToScreen({0, 0}));
    Object& shown = Instantiate(*list, &behind, [&](Object& copy) {
        Box& box = *copy.Get<Box>();
        box.anchors = {};
        box.pivot = pivot;
        box.size = size;
        // Positions in a turned layer count from the right, hence the opposite sign.
        box.position = {place->IsTurned() ? -corner.x : corner.x, corner.y};
    });
    FillList(shown);
    shown.SetActive(true);
    KeepInside(*shown.Get<Box>(), behind.Get<Box>()->Area());
}

void DropDown::FillList(Object& shown)
{
    Toggle* sample = shown.GetInChildren<Toggle>(true);
    if (!sample) return;
    for (int i = 0; i < static_cast<int>(options.size()); ++i)
    {
        Object& entry = Instantiate(sample->Owner(), sample->Owner().Parent());
        entry.name = options[i];
        if (Text* text = entry.GetInChildren<Text>(true)) text->text = options[i];
        Toggle& toggle = *entry.Get<Toggle>();
        toggle.SetSilently(i == value);
        // The bool is ignored: a tap on the current choice switches its toggle off, yet only
        // closes the list, as SetValue finds no change.
        toggle.changed.Add(this, [this, i](bool) {
            SetValue(i);
            Close();
        });
        entry.SetActive(true);
    }
    sample->Owner().SetActive(false);
}

void DropDown::Close()
{
    Destroy(opened.Get());
    opened = nullptr;
}

}
