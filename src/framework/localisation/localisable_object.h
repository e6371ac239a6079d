// A picture or template that differs from language to language.
#pragma once

#include "engine/core/object.h"
#include "engine/ui/sprite.h"
#include "framework/localisation/global_localisation.h"

#include <string>
#include <string_view>
#include <vector>

namespace framework
{

template <class T>
struct LocalisableObject
{
    struct LocalisedObject
    {
        std::string Language; // its name: "French"
        engine::Ref<T> Object;
    };

    engine::Ref<T> Default;
    std::vector<LocalisedObject> LocalisedObjects;

    // For the current language unless another is named.
    T* GetObject(std::string_view language = "", bool fallbackToDefault = true) const
    {
        const std::string wanted(language.empty() ? GlobalLocalisation::Language() : language);
        for (const LocalisedObject& one : LocalisedObjects)
            if (one.Language == wanted) return one.Object;
        return fallbackToDefault ? Default.Get() : nullptr;
    }
};

using LocalisableSprite = LocalisableObject<engine::Sprite>;
using LocalisablePrefab = LocalisableObject<engine::Object>;

}
