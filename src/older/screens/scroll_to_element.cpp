#include "older/screens/scroll_to_element.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "framework/game/game_manager.h"

SCENE_FIELDS(ScrollRectSnapElement, _arrayOfElements, isHorizontal, scrollSpeed, snapFactor, CanMove, currentIndex,
             selected)
SCENE_OPERATIONS(ScrollRectSnapElement, GetElements, ScrollToElementByIndex)
SCENE_FIELDS(ScrollRectEnsureVisible)

namespace
{
constexpr float SnapSpeed = 5.5f; // parts of the way in a second
constexpr float SnapEnd = 0.05f;  // units
}

void ScrollRectSnapElement::GetElements()
{
    const auto* view = Get<ScrollView>();
    if (!_arrayOfElements.empty() || !view || !view->content) return;
    for (const Object* child : view->content->Owner().Children())
        if (Box* box = child->Get<Box>()) _arrayOfElements.emplace_back(box);
}

void ScrollRectSnapElement::OnFrame()
{
    if (const auto* view = Get<ScrollView>(); view && view->IsDragged()) CanMove = false;
    if (CanMove) ScrollToElementByIndex(currentIndex);
}

void ScrollRectSnapElement::ScrollToElementByIndex(int index)
{
    auto* view = Get<ScrollView>();
    if (_arrayOfElements.empty() || !view || !view->content) return;
    currentIndex = std::clamp(index, 0, static_cast<int>(_arrayOfElements.size()) - 1); // a stored one may be too large
    const Box& element = *_arrayOfElements[currentIndex];
    const int axis = isHorizontal ? 0 : 1;
    float& place = view->content->position[axis];
    const float target = element.Size()[axis] * snapFactor - element.position[axis];
    view->Stop();
    place = Lerp(place, target, std::min(time::Delta() * SnapSpeed, 1.0f));
    CanMove = std::abs(place - target) > SnapEnd;
}

void ScrollRectEnsureVisible::OnStart()
{
    const auto game = GameManager::Instance();
    const IntVariable* chosen = game ? game->Variables.GetInt("CampusDifficulty") : nullptr;
    currentIndex = chosen ? chosen->Value : 0;
    CanMove = true;
}
