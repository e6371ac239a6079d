#include "engine/ui/pointers.h"

#include "engine/core/runtime.h"
#include "engine/core/scene_requests.h"
#include "engine/core/time.h"
#include "engine/ui/button.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/scroll_view.h"

namespace engine
{

namespace
{
bool Listens(const Component& component, Hook hook)
{
    if (!(component.Class().hooks & HookBit(hook))) return false;
    auto* events = dynamic_cast<const PointerEvents*>(&component);
    return !events || events->Listens(hook);
}

Object* FindListener(Object* from, std::initializer_list<Hook> hooks)
{
    for (Object* object = from; object; object = object->Parent())
        for (const auto& component : object->Components())
            for (Hook hook : hooks)
                if (component->IsRunning() && Listens(*component, hook)) return object;
    return nullptr;
}

// A pedal or a steering key is a button for its look alone.
bool IsForLook(const Object& control)
{
    const auto* button = control.Get<Button>();
    return button && button->clicked.wires.empty() && !button->clicked.HasHandlers();
}

// Also reaches what has just been hidden: a pressed element is always told that it no longer is.
void Tell(Object* object, Hook hook, void (Component::*call)(const Pointer&), const Pointer& pointer)
{
    if (!object) return;
    std::vector<Ref<Component>> listeners;
    for (const auto& component : object->Components())
        if (component->IsCreated() && component->IsEnabled() && Listens(*component, hook))
            listeners.emplace_back(component.get());
    for (const Ref<Component>& listener : listeners) try
        {
            if (listener) (listener->*call)(pointer);
        }
        catch (const std::exception& error)
        {
            ReportException(object, listener ? listener->Class().name : "a pointer hook", error.what());
        }
}
}

#define TELL(object, hook, pointer) Tell(object, Hook::hook, &Component::hook, pointer)

void Pointers::SetOver(Finger& finger, Object* under)
{
    finger.pointer.over = under;
    Object* entered = FindListener(under, {Hook::OnPointerEnter, Hook::OnPointerExit});
    if (finger.entered == entered) return;
    Ref<Object> left = std::exchange(finger.entered, entered);
    TELL(left.Get(), OnPointerExit, finger.pointer);
    TELL(finger.entered.Get(), OnPointerEnter, finger.pointer);
}

void Pointers::Step(Finger& finger, Vector2 position, Object* under)
{
    finger.pointer.delta = position - finger.pointer.position;
    finger.pointer.position = position;
    SetOver(finger, under);
}

bool Pointers::HasSettled(const Object& control) const
{
    const auto found = reachableSince.find(&control);
    return found != reachableSince.end() && time::RealNow() - found->second >= ui::Rest;
}

void Pointers::SeeControls(const std::vector<Object*>& reachable)
{
    std::unordered_map<const Object*, double> since;
    for (const Object* control : reachable)
    {
        const auto before = reachableSince.find(control);
        since[control] = before == reachableSince.end() ? time::RealNow() : before->second;
    }
    const auto wasThere = [&](const auto& control) { return reachableSince.contains(control.first); };
    if (since.size() != reachableSince.size() || !std::ranges::all_of(since, wasThere)) waiting.clear();
    reachableSince = std::move(since);
}

void Pointers::ClickNext()
{
    if (waiting.empty()) return;
    const Clicked next = waiting.front();
    waiting.erase(waiting.begin());
    if (next.on && next.on->IsActive() && !scenes::IsChangeDue()) Click(next);
}

void Pointers::Click(const Clicked& next)
{
    lastClick = time::FrameCount();
    lastClicked = next.on;
    TELL(next.on.Get(), OnPointerClick, next.pointer);
}

void Pointers::Press(int id, Vector2 position, Object* under, bool isMeant)
{
    Finger& finger = fingers[id];
    finger.pointer = {id, position, {0, 0}, position, under, under, false};
    SetOver(finger, under);

    Object* control = under;
    while (control && !control->Get<Control>()) control = control->Parent();
    selected = control;

    finger.pressed = FindListener(under, {Hook::OnPointerDown, Hook::OnPointerUp});
    finger.clicked = FindListener(under, {Hook::OnPointerClick});
    const bool isControl = finger.clicked && finger.clicked->Get<Control>();
    if (isControl && !isMeant && !HasSettled(*finger.clicked)) finger.clicked = nullptr;
    finger.dragged = FindListener(under, {Hook::OnDrag, Hook::OnDragBegin, Hook::OnDragEnd});
    if (finger.dragged)
        if (auto* view = finger.dragged->Get<ScrollView>()) view->Stop();
    TELL(finger.pressed.Get(), OnPointerDown, finger.pointer);
}

void Pointers::Move(int id, Vector2 position, Object* under, float dragThreshold)
{
    Finger& finger = fingers[id];
    Step(finger, position, under);
    if (!finger.dragged || finger.pointer.delta == Vector2(0)) return;
    if (!finger.pointer.dragging)
    {
        // Only a drag that takes the finger away from another element has to be meant.
        const bool takes = finger.pressed && finger.pressed != finger.dragged;
        if (takes && glm::distance(position, finger.pointer.pressPosition) < dragThreshold) return;
        finger.pointer.dragging = true;
        if (takes)
        {
            TELL(std::exchange(finger.pressed, nullptr).Get(), OnPointerUp, finger.pointer);
            finger.clicked = nullptr;
        }
        TELL(finger.dragged.Get(), OnDragBegin, finger.pointer);
    }
    TELL(finger.dragged.Get(), OnDrag, finger.pointer);
}

void Pointers::LetGo(Finger& finger)
{
    TELL(std::exchange(finger.pressed, nullptr).Get(), OnPointerUp, finger.pointer);
    Ref<Object> dragged = std::exchange(finger.dragged, nullptr);
    if (std::exchange(finger.pointer.dragging, false)) TELL(dragged.Get(), OnDragEnd, finger.pointer);
    finger.clicked = nullptr;
}

void Pointers::Release(int id, Vector2 position, Object* under)
{
    Finger& finger = fingers[id];
    Step(finger, position, under);
    Ref<Object> clicked = finger.clicked;
    LetGo(finger);
    // One in a frame, and none once the screen is about to go: two fingers, or a finger and a key, would act twice.
    if (clicked && clicked == FindListener(under, {Hook::OnPointerClick}) && !scenes::IsChangeDue())
    {
        if (IsForLook(*clicked))
            TELL(clicked.Get(), OnPointerClick, finger.pointer);
        else if (lastClick != time::FrameCount())
            Click({clicked, finger.pointer});
        else if (clicked != lastClicked && !std::ranges::count(waiting, clicked, &Clicked::on))
            waiting.push_back({clicked, finger.pointer});
    }
    SetOver(finger, nullptr);
    fingers.erase(id);
}

void Pointers::LetGoOfHidden()
{
    if (selected && !selected->IsActive()) selected = nullptr;
    for (auto& [id, finger] : fingers)
        for (const Ref<Object>& held : {finger.pressed, finger.dragged})
            if (held && !held->IsActive())
            {
                LetGo(finger);
                break;
            }
}

bool Pointers::HasPressed(int finger, const Object& element) const
{
    const auto found = fingers.find(finger);
    return found != fingers.end() && found->second.pointer.pressed && found->second.pointer.pressed->IsChildOf(element);
}

bool Pointers::IsOver(int finger) const
{
    return std::ranges::any_of(fingers, [&](const auto& entry) {
        return (finger == -1 || entry.first == finger) && entry.second.pointer.over;
    });
}

}
