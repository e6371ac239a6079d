#include "framework/components/language_components.h"

#include "framework/localisation/global_localisation.h"

namespace framework
{

SCENE_FIELDS(EnableIfMultipleLanguages)
SCENE_FIELDS(EnableIfLanguage, Language)
SCENE_FIELDS(OnButtonClickSetLanguage, Language)

bool EnableIfLanguage::IsConditionMet()
{
    GlobalLocalisation::Load(); // this may be the first text
    return GlobalLocalisation::Language() == Language;
}

bool EnableIfMultipleLanguages::IsConditionMet() { return GlobalLocalisation::SupportedLanguages().size() > 1; }

void OnButtonClickSetLanguage::OnClick()
{
    GlobalLocalisation::Load();
    GlobalLocalisation::SetLanguage(Language);
}

}
