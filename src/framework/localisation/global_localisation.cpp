#include "framework/localisation/global_localisation.h"

#include "engine/storage/preferences.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/localisation_data.h"

namespace framework
{

std::string GlobalLocalisation::Language()
{
    return engine::preferences::GetText("Language", "English");
}

std::optional<std::string> GlobalLocalisation::GetText(std::string_view key, std::string_view language)
{
    const auto* texts = GameManager::LoadResource<LocalisationData>("Localisation");
    if (!texts) return std::nullopt;
    return texts->GetText(key, language.empty() ? Language() : std::string(language));
}

}
