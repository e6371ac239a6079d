// The texts of the game in the player's language.
//
//     GlobalLocalisation::GetText("Button.Ok");
//     GlobalLocalisation::FormatText("Loading.LevelNumber.Text", {number});
//
// Tables are read on first use: "Default/Localisation", then the game's own "Localisation" over it. Downloaded tables come in
// through Reload. Texts are kept as they are read; joining and turning Arabic is the interface's work.
#pragma once

#include "engine/core/assets.h"
#include "framework/localisation/format_text.h"
#include "framework/localisation/localisation_data.h"
#include "framework/messaging/message.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace framework
{

struct LocalisationChangedMessage : ChangedMessage<std::string>
{
    using ChangedMessage::ChangedMessage;
    std::string Text() const override { return Tell("Old Localisation {0}, New Localisation {1}", Old, New); }
};

class LocalisationConfiguration : public DataAsset
{
    SCENE_CLASS(LocalisationConfiguration)

public:
    enum class SetupModeType { Auto, Specified };

    SetupModeType SetupMode = SetupModeType::Auto;
    std::vector<Ref<LocalisationData>> SpecifiedLocalisationData; // later tables over earlier ones
    std::vector<std::string> SupportedLanguages;                  // empty: all that the tables have
};

namespace GlobalLocalisation
{

// Does nothing once tables are loaded; Reload starts anew.
void Load(const LocalisationConfiguration* configuration = nullptr);
// With tables that have come later: their texts go over the game's own, and their languages are added to its own.
void Reload(const LocalisationConfiguration* configuration = nullptr,
            const std::vector<const LocalisationData*>& downloaded = {});
void Clear();

const LocalisationData* Table();
const std::vector<std::string>& SupportedLanguages();
// Empty while none is set.
const std::string& Language();
std::string_view LanguageCode(); // "de"
// Nothing changes for a language that the game does not offer.
void SetLanguage(std::string_view name);
bool CanUseLanguage(std::string_view name);
bool TrySetAllowedLanguage(std::string_view name);
// The player's last choice, else the device's language, else the first that there is.
void SetLanguageToDefault(bool keepIfAlreadySet = false);

bool Exists(std::string_view key);
// In the current language, or in the one named; in English where the translation is missing.
std::optional<std::string> GetText(std::string_view key, std::string_view language = "");
std::string GetTextOrKey(std::string_view key, std::string_view language = "");
std::string FormatText(std::string_view key, const TextParameters& parameters); // empty for a missing key

}

}
