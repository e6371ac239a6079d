// Values that authors set either once or for each language.
//
//     "ReasonMessage": "Keep your distance!"          // as it stands
//     "ReasonMessage": { "key": "Rules.Distance" }    // looked up
//     "Sprite": { "Default": "UI/Flag", "LocalisedObjects": [ { "Language": "French", "Object": "UI/Drapeau" } ] }
#pragma once

#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine
{
class Sprite;
}

namespace framework
{

struct LocalisableText
{
    bool IsLocalised = false;
    std::string Data; // a key when localised, else the text itself

    static LocalisableText CreateLocalised(std::string key) { return {true, std::move(key)}; }
    static LocalisableText CreateNonLocalised(std::string text) { return {false, std::move(text)}; }

    // A key without a text shows itself.
    std::string GetValue(std::string_view language = "") const;
    std::string FormatValue(const TextParameters& parameters = {}) const;
    bool IsLocalisedWithNoKey() const { return IsLocalised && Data.empty(); }
};

template <class T>
struct LocalisableObject
{
    struct LocalisedObject
    {
        std::string Language;
        Ref<T> Object;
    };
    Ref<T> Default;
    std::vector<LocalisedObject> LocalisedObjects;

    // In the current language, or in the one named.
    T* GetObject(std::string_view language = "", bool fallbackToDefault = true) const
    {
        GlobalLocalisation::Load(); // this may be the first text
        if (language.empty()) language = GlobalLocalisation::Language();
        for (const LocalisedObject& one : LocalisedObjects)
            if (one.Language == language) return one.Object;
        return fallbackToDefault ? Default.Get() : nullptr;
    }
};

using LocalisableSprite = LocalisableObject<Sprite>;
using LocalisablePrefab = LocalisableObject<Object>;

}

template <>
struct engine::FieldTraits<framework::LocalisableText> : engine::detail::PlainCopy<framework::LocalisableText>
{
    static void Read(FieldReader& reader, framework::LocalisableText& value);
    static std::string Name() { return "text or {\"key\": text}"; }
    static std::string Write(const framework::LocalisableText& value)
    {
        const std::string text = detail::WriteText(value.Data);
        return value.IsLocalised ? "{\"key\": " + text + "}" : text;
    }
};
