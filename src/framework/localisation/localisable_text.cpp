#include "framework/localisation/localisable_text.h"

#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"
#include "framework/localisation/localisable_object.h"

namespace framework
{

SCENE_FIELDS(LocalisableText, IsLocalised, Data)
SCENE_FIELDS(LocalisableSprite::LocalisedObject, Language, Object)
SCENE_FIELDS(LocalisableSprite, Default, LocalisedObjects)
SCENE_FIELDS(LocalisablePrefab::LocalisedObject, Language, Object)
SCENE_FIELDS(LocalisablePrefab, Default, LocalisedObjects)

std::string LocalisableText::GetValue(std::string_view language) const
{
    return IsLocalised ? GlobalLocalisation::GetText(Data, language).value_or(Data) : Data;
}

std::string LocalisableText::FormatValue(const TextParameters& parameters) const
{
    return FormatText(GetValue(), parameters);
}

}
