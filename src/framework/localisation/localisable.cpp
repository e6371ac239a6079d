#include "framework/localisation/localisable.h"

#include "engine/ui/sprite.h"
#include <nlohmann/json.hpp>

namespace framework
{

SCENE_FIELDS(LocalisableSprite, Default, LocalisedObjects)
SCENE_FIELDS(LocalisableSprite::LocalisedObject, Language, Object)
SCENE_FIELDS(LocalisablePrefab, Default, LocalisedObjects)
SCENE_FIELDS(LocalisablePrefab::LocalisedObject, Language, Object)

std::string LocalisableText::GetValue(std::string_view language) const
{
    return IsLocalised ? GlobalLocalisation::GetTextOrKey(Data, language) : Data;
}

std::string LocalisableText::FormatValue(const TextParameters& parameters) const
{
    return IsLocalised && !GlobalLocalisation::Exists(Data) ? Data : FormatText(GetValue(), parameters);
}

}

void FieldTraits<framework::LocalisableText>::Read(FieldReader& reader, framework::LocalisableText& value)
{
    const Json& json = reader.Value();
    if (json.is_string())
        value = framework::LocalisableText::CreateNonLocalised(json);
    else if (json.is_object() && json.size() == 1 && json.contains("key") && json["key"].is_string())
        value = framework::LocalisableText::CreateLocalised(json["key"]);
    else
        reader.Problem("expected a text or {\"key\": ...}");
}
