#include "engine/ui/interface.h"

#include "engine/app/screen.h"
#include "engine/core/log.h"
#include "engine/core/runtime.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/render/running.h"
#include "engine/ui/backdrop.h"
#include "engine/ui/canvas_drawing.h"
#include "engine/ui/input_field.h"
#include "engine/ui/pointers.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/text/rich_text.h"
#include "engine/ui/world_text.h"

#include <algorithm>
#include <ranges>

namespace engine
{

namespace
{

// Touch screens may count theirs up for as long as they are on.
constexpr int FirstOwnFinger = 1 << 29, FirstKey = 1 << 30;
constexpr float DragUnits = 10; // of the canvas

class InterfaceSystem final : public System
{
public:
    void OnInput() override;
    void OnSceneChange() override { UpdateLayout(); }
    void OnFrameDone() override;

    void UpdateLayout();
    std::vector<Object*> ObjectsAt(Vector2 pixel) const;

    // The outermost ones that are shown, from the lowest to the highest.
    static std::vector<Canvas*> Canvases();

    Pointers pointers;
    float dragThreshold = 0; // pixels; 0: by the size of the canvas
    std::map<int, Vector2> ownFingers;
    int nextFinger = FirstOwnFinger, nextKey = FirstKey;

private:
    void FollowMouse();

    std::optional<Vector2> mouse;
    Ref<Control> hovered;
};

// After the fingers of input.h have come, before anything of the game asks for them.
ENGINE_SYSTEM(InterfaceSystem, -50)

InterfaceSystem& Get() { return Runtime::Get().GetSystem<InterfaceSystem>(); }

std::vector<Canvas*> InterfaceSystem::Canvases()
{
    struct Place
    {
        bool onScreen;
        int order;
        std::vector<ptrdiff_t> path; // from the root, as places among neighbours
        Canvas* canvas;

        bool operator<(const Place& other) const
        {
            return std::tie(onScreen, order, path) < std::tie(other.onScreen, other.order, other.path);
        }
    };
    std::vector<Place> places;
    const std::vector<Object*> roots = AllRoots();
    for (Canvas* canvas : Running<Canvas>::All())
    {
        if (Canvas::Of(canvas->Owner()) != canvas) continue;
        Place& place = places.emplace_back(canvas->where == Canvas::Where::Screen, canvas->order);
        place.canvas = canvas;
        Object* object = &canvas->Owner();
        for (; object->Parent(); object = object->Parent()) place.path.push_back(object->SiblingIndex());
        place.path.push_back(std::ranges::find(roots, object) - roots.begin());
        std::ranges::reverse(place.path);
    }
    std::ranges::sort(places, std::less());
    std::vector<Canvas*> canvases;
    for (const Place& place : places) canvases.push_back(place.canvas);
    return canvases;
}

void InterfaceSystem::OnInput()
{
    pointers.LetGoOfHidden();
    pointers.ClickNext();
    const float pixels = std::min(screen::Width() / Canvas::Reference.x, screen::Height() / Canvas::Reference.y);
    const float threshold = dragThreshold > 0 ? dragThreshold : DragUnits * pixels;
    for (const input::Touch& touch : std::vector(input::Touches()))
    {
        const std::vector<Object*> at = ObjectsAt(touch.position);
        Object* under = at.empty() ? nullptr : at.front();
        if (touch.phase == input::Phase::Began)
            pointers.Press(touch.finger, touch.position, under, ui::IsOwnFinger(touch.finger));
        else if (touch.phase == input::Phase::Ended)
            pointers.Release(touch.finger, touch.position, under);
        else
            pointers.Move(touch.finger, touch.position, under, threshold);
    }
    FollowMouse();
}

// What lies under the mouse lights up, and its wheel turns the list there.
void InterfaceSystem::FollowMouse()
{
    const Vector2 wheel = input::Wheel();
    if (std::exchange(mouse, input::MousePosition()) == input::MousePosition() && wheel == Vector2(0)) return;
    const std::vector<Object*> at = mouse ? ObjectsAt(*mouse) : std::vector<Object*>();
    const Object* under = at.empty() ? nullptr : at.front();
    Control* control = under ? under->GetInParents<Control>() : nullptr;
    if (hovered && hovered != control) hovered->SetHovered(false);
    hovered = control;
    if (control) control->SetHovered(true);
    if (!under || wheel == Vector2(0)) return;
    if (auto* view = under->GetInParents<ScrollView>()) view->Roll(wheel);
}

std::vector<Object*> InterfaceSystem::ObjectsAt(Vector2 pixel) const
{
    std::vector<Object*> found;
    std::vector<Canvas*> canvases = Canvases();
    for (Canvas* canvas : canvases | std::views::reverse)
    {
        const std::vector<Element> elements = GatherElements(*canvas);
        auto isInside = [&](const Element& element) {
            return element.area.Contains(canvas->FromScreen(*element.object, pixel));
        };
        for (const Element& element : elements | std::views::reverse)
        {
            auto catches = [](const Graphic* graphic) { return graphic->catchesPointer; };
            if (!element.blocksPointer || std::ranges::none_of(element.graphics, catches) || !isInside(element))
                continue;
            bool visible = true;
            for (int i = element.parent; i >= 0 && visible; i = elements[i].parent)
                visible = !elements[i].mask || isInside(elements[i]);
            if (visible) found.push_back(element.object);
        }
    }
    return found;
}

void InterfaceSystem::UpdateLayout()
{
    for (Canvas* canvas : Canvases())
    {
        std::vector<Element> elements = GatherElements(*canvas);
        LayOut(elements);
    }
}

void InterfaceSystem::OnFrameDone()
{
    TextureAtlas::OfScreen().Tidy();
    TextureAtlas::OfWorld().Tidy();
    std::vector<Object*> reachable; // controls over which no dialog lies
    for (Canvas* canvas : Canvases())
    {
        std::vector<Element> elements = GatherElements(*canvas);
        LayOut(elements);
        if (Backdrop::IsIn(*canvas)) reachable.clear();
        for (const Element& element : elements)
            if (element.control)
            {
                element.control->Animate(time::RealDelta(), element.interactable && element.control->interactable);
                reachable.push_back(element.object);
            }
        if (render::IsOpen()) ShowCanvas(*canvas, elements);
    }
    pointers.SeeControls(reachable);
    if (render::IsOpen())
        for (WorldText* text : Running<WorldText>::All()) text->Submit();
}

}

namespace ui
{

bool IsPointerOverInterface(int finger) { return Get().pointers.IsOver(finger); }

std::vector<Object*> ObjectsAt(Vector2 pixel) { return Get().ObjectsAt(pixel); }

Object* Selected()
{
    Object* selected = Get().pointers.selected;
    return selected && selected->IsActive() ? selected : nullptr;
}

void Select(Object* object) { Get().pointers.selected = object; }

bool IsWriting()
{
    const Object* selected = Selected();
    return selected && selected->Get<InputField>();
}

void UpdateLayout() { Get().UpdateLayout(); }

void SetDragThreshold(float pixels) { Get().dragThreshold = pixels; }

namespace
{
bool IsOnScreen(Vector2 pixel)
{
    return Rect(0, 0, static_cast<float>(screen::Width()), static_cast<float>(screen::Height())).Contains(pixel);
}
}

std::optional<Vector2> FreePointOf(Object& element)
{
    const Box* box = element.Get<Box>();
    if (!box || !element.IsActive()) return std::nullopt;
    const Rect area = box->Area();
    for (Vector2 share : {Vector2(0.5f, 0.5f), {0.2f, 0.5f}, {0.8f, 0.5f}, {0.5f, 0.2f}, {0.5f, 0.8f}})
    {
        const Vector2 pixel = box->ToScreen(Vector2(area.x, area.y) + share * area.Size());
        const std::vector<Object*> at = IsOnScreen(pixel) ? ObjectsAt(pixel) : std::vector<Object*>();
        if (!at.empty() && at.front()->IsChildOf(element)) return pixel;
    }
    return std::nullopt;
}

namespace
{
// On the screen, not faded out, and inside the masks above it.
bool CanBeSeen(const Element& element, const std::vector<Element>& elements, const Canvas& canvas)
{
    const Box* box = element.object->Get<Box>();
    if (!box || element.opacity == 0) return false;
    const Vector2 middle = box->ToScreen(box->Area().Center());
    if (!IsOnScreen(middle)) return false;
    for (int i = element.parent; i >= 0; i = elements[i].parent)
        if (elements[i].mask && !elements[i].area.Contains(canvas.FromScreen(*elements[i].object, middle)))
            return false;
    return true;
}
}

int Touch(Vector2 pixel, bool isKey)
{
    const int finger = isKey ? Get().nextKey++ : Get().nextFinger++;
    Get().ownFingers[finger] = pixel;
    input::SendTouch(finger, input::Phase::Began, pixel);
    return finger;
}

bool HasPressed(int finger, const Object& element) { return Get().pointers.HasPressed(finger, element); }

bool IsOwnFinger(int finger) { return finger >= FirstOwnFinger; }

bool IsKey(int finger) { return finger >= FirstKey; }

void Drag(int finger, Vector2 toPixel)
{
    Get().ownFingers[finger] = toPixel;
    input::SendTouch(finger, input::Phase::Moved, toPixel);
}

void Release(int finger)
{
    auto& fingers = Get().ownFingers;
    if (auto found = fingers.find(finger); found != fingers.end())
    {
        input::SendTouch(finger, input::Phase::Ended, found->second);
        fingers.erase(found);
    }
}

bool HasSettled(const Object& control) { return Get().pointers.HasSettled(control); }

namespace
{
std::string ObstacleToFinger(std::string_view name)
{
    Object* element = FindObject(name);
    if (!element || !element->IsActive()) return "there is no such element that is shown";
    if (const Control* control = element->Get<Control>(); control && !control->IsInteractable())
        return "it is not interactable";
    const Box* box = element->Get<Box>();
    if (!box || !Canvas::Of(*element)) return "it is no element of the interface";
    if (FreePointOf(*element)) return "";
    const Vector2 middle = box->ToScreen(box->Area().Center());
    if (!IsOnScreen(middle)) return "it stands outside the screen";
    const std::vector<Object*> at = ObjectsAt(middle);
    return at.empty() ? "nothing of it catches fingers" : "it is covered by " + at.front()->Path();
}
}

std::string ObstacleTo(std::string_view name)
{
    const std::string obstacle = ObstacleToFinger(name);
    if (!obstacle.empty()) return obstacle;
    const Object& element = *FindObject(name);
    return element.Get<Control>() && !HasSettled(element) ? "it has just appeared" : "";
}

bool IsShown(const Object& object)
{
    Canvas* canvas = Canvas::Of(object);
    if (!canvas || !object.IsActive()) return object.IsActive();
    const std::vector<Element> elements = GatherElements(*canvas);
    return std::ranges::any_of(elements, [&](const Element& element) {
        return !element.graphics.empty() && element.object->IsChildOf(object) && CanBeSeen(element, elements, *canvas);
    });
}

bool Shows(std::string_view words)
{
    const auto asSeen = [](std::u32string letters) { // nobody sees where a line may not break
        std::ranges::replace(letters, U'\u00a0', U' ');
        return letters;
    };
    const std::u32string wanted = asSeen(text::Decode(words));
    for (Canvas* canvas : InterfaceSystem::Canvases())
    {
        const std::vector<Element> elements = GatherElements(*canvas);
        for (const Element& element : elements)
            for (const Graphic* graphic : element.graphics)
            {
                const auto* text = dynamic_cast<const Text*>(graphic);
                if (!text || text->color.a == 0) continue;
                const std::u32string letters = asSeen(RichText::Parse(text->text, text->richText).letters);
                const bool holds = letters.find(wanted) != std::u32string::npos;
                if (holds && CanBeSeen(element, elements, *canvas)) return true;
            }
    }
    return false;
}

int Hold(std::string_view name)
{
    const std::string obstacle = ObstacleToFinger(name);
    if (obstacle.empty()) return Touch(*FreePointOf(*FindObject(name)));
    log::Error("\"{}\" can't be pressed: {}", name, obstacle);
    return -1;
}

bool Press(std::string_view name)
{
    const int finger = Hold(name);
    if (finger >= 0) Release(finger);
    return finger >= 0;
}

}

}
