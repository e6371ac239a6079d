#include "play/results/interim_displays.h"

#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"

SCENE_FIELDS(InterimLanguageHandler, ImageEnglish, TextLocalised)
SCENE_NEEDS(InterimLanguageHandler, ImageEnglish, TextLocalised)

void InterimLanguageHandler::OnStart()
{
    const bool isEnglish = GlobalLocalisation::Language() == "English";
    ImageEnglish->SetActive(isEnglish);
    TextLocalised->SetActive(!isEnglish);
}
