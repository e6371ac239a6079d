// Writes into what stands below an object under a name. False where there is nothing of that kind.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "framework/localisation/global_localisation.h"
#include "framework/utilities/game_object_helper.h"

#include <string_view>

namespace framework::UIHelper
{

template <class T, class F>
bool ChangeOnChild(Object& object, std::string_view childName, bool includeInactive, F change)
{
    T* found = GameObjectHelper::GetChildComponentOnNamedGameObject<T>(object, childName, includeInactive);
    if (found) change(*found);
    return found != nullptr;
}

inline bool SetTextOnChildGameObject(Object& object, std::string_view childName, std::string_view text,
                                     bool includeInactive = false)
{
    return ChangeOnChild<Text>(object, childName, includeInactive, [&](auto& found) { found.SetText(text); });
}
inline bool SetTextOnChildGameObjectLocalised(Object& object, std::string_view childName, std::string_view textKey,
                                              bool includeInactive = false)
{
    return SetTextOnChildGameObject(object, childName, GlobalLocalisation::GetTextOrKey(textKey), includeInactive);
}
inline bool SetSpriteOnChildGameObject(Object& object, std::string_view childName, Sprite* sprite,
                                       bool includeInactive = false)
{
    return ChangeOnChild<Image>(object, childName, includeInactive, [&](auto& found) { found.SetSprite(sprite); });
}
inline bool SetImageColorOnChildGameObject(Object& object, std::string_view childName, Color color,
                                           bool includeInactive = false)
{
    return ChangeOnChild<Image>(object, childName, includeInactive, [&](auto& found) { found.color = color; });
}
inline bool SetToggleStateOnChildGameObject(Object& object, std::string_view childName, bool isOn,
                                            bool includeInactive = false)
{
    return ChangeOnChild<Toggle>(object, childName, includeInactive, [&](auto& found) { found.SetOn(isOn); });
}
inline bool SetSliderValueOnChildGameObject(Object& object, std::string_view childName, float value,
                                            bool includeInactive = false)
{
    return ChangeOnChild<Slider>(object, childName, includeInactive, [&](auto& found) { found.SetValue(value); });
}

}
