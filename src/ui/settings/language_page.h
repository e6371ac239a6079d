// The page of the settings that is about the language: a toggle for each that the game speaks, in its own words.
#pragma once

#include "engine/core/object.h"
#include "framework/localisation/global_localisation.h"

struct LanguageNames
{
    std::string Language, DisplayName;
};

// What speakers of a language call it.
class LanguageNameMapping : public DataAsset
{
    SCENE_CLASS(LanguageNameMapping)

public:
    std::vector<LanguageNames> LanguageDisplayNames;

    std::string GetLanguageDisplayName(std::string_view language) const; // "English" for one that is missing
    void LoadLanguages(); // an entry for each supported language, for its author to fill
};

// Stands beside a ToggleGroup.
class CreateLanguageButtons : public Component
{
    COMPONENT(CreateLanguageButtons)

public:
    Ref<Object> Prefab; // the template of a toggle with a text below it
    Ref<LanguageNameMapping> DisplayNames;
    std::string PreviousLanguage = "English"; // before the last choice

    void LanguageChanged(const std::string& language);
    void LanguageChanged(int index); // among the supported languages

private:
    void OnCreate() override;
};

// On the first run, where the system's name for the player's language is none of the game's.
class LanguageFix : public Component
{
    COMPONENT(LanguageFix)

public:
    static std::string_view LanguageOf(std::string_view locale); // empty: nothing to mend

private:
    void OnStart() override;
};
