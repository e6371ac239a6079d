#include "framework/localisation/global_localisation.h"

#include "engine/app/locale.h"
#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "engine/ui/canvas.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/languages.h"
#include "framework/preferences/preferences_factory.h"

namespace framework
{

SCENE_FIELDS(LocalisationConfiguration, SetupMode, SpecifiedLocalisationData, SupportedLanguages)

namespace
{
constexpr std::string_view LanguageKey = "Language";
constexpr std::string_view DefaultKey = "DefaultLanguage"; // the same, as long as the player has chosen none

std::unique_ptr<LocalisationData> table;
std::vector<std::string> supportedLanguages;
std::string language;

bool HasTexts(const std::string& name)
{
    const int index = table->GetLanguageIndex(name);
    return std::ranges::any_of(table->Entries(),
                               [&](auto& entry) { return !entry.Languages[index].value_or("").empty(); });
}

void MergeIn(const LocalisationData& other)
{
    if (!table) table = std::make_unique<LocalisationData>();
    table->Merge(other);
}

// Answers the languages of the last table: it is the game's own.
std::vector<std::string> ReadTables(const LocalisationConfiguration* configuration)
{
    std::vector<std::string> languages;
    auto add = [&](const LocalisationData* more) {
        if (!more) return false;
        MergeIn(*more);
        languages = more->GetLanguageNames();
        return true;
    };
    if (configuration && configuration->SetupMode == LocalisationConfiguration::SetupModeType::Specified)
    {
        for (const auto& one : configuration->SpecifiedLocalisationData) add(one.Get());
    }
    else
    {
        using resources::Load;
        add(Load<LocalisationData>("Default/Localisation"));
        const std::string base = GameManager::GetIdentifierBase();
        if (base.empty() || !add(Load<LocalisationData>(base + "/Localisation")))
            add(Load<LocalisationData>("Localisation"));
    }
    if (!table)
    {
        table = std::make_unique<LocalisationData>();
        table->AddLanguage("English", "en");
        languages = table->GetLanguageNames();
    }
    return languages;
}

// By its code: the device and the tables have different names for some, such as "ChineseSimplified".
std::string LanguageOfDevice()
{
    const auto* known = Languages::FindByCode(locale::Code());
    return known ? std::string(known->Name) : locale::Language();
}

BEFORE_FIRST_SCENE(GlobalLocalisation::Clear)
}

void GlobalLocalisation::Load(const LocalisationConfiguration* configuration)
{
    if (!table) Reload(configuration);
}

void GlobalLocalisation::Clear()
{
    table = nullptr;
    supportedLanguages.clear();
    language.clear();
    engine::Canvas::readsFromRight = false;
}

void GlobalLocalisation::Reload(const LocalisationConfiguration* configuration,
                                const std::vector<const LocalisationData*>& downloaded)
{
    Clear();
    if (!configuration)
        configuration = GameManager::LoadResource<LocalisationConfiguration>("LocalisationConfiguration");

    std::vector<std::string> allLanguages = ReadTables(configuration);
    for (const LocalisationData* more : downloaded)
    {
        MergeIn(*more);
        for (const std::string& name : more->GetLanguageNames())
            if (!std::ranges::count(allLanguages, name)) allLanguages.push_back(name);
    }

    if (!configuration || configuration->SupportedLanguages.empty())
    {
        // A column that is still empty is no language to choose.
        if (std::ranges::any_of(allLanguages, HasTexts)) std::erase_if(allLanguages, std::not_fn(HasTexts));
        supportedLanguages = allLanguages;
    }
    else
        for (const std::string& name : configuration->SupportedLanguages)
        {
            if (table->ContainsLanguage(name))
                supportedLanguages.push_back(name);
            else
                log::Warning("GlobalLocalisation: Localisation files do not contain definitions for the specified "
                             "supported language '{}'",
                             name);
        }
    SetLanguageToDefault();
}

const LocalisationData* GlobalLocalisation::Table() { return table.get(); }

const std::vector<std::string>& GlobalLocalisation::SupportedLanguages()
{
    Load();
    return supportedLanguages;
}

const std::string& GlobalLocalisation::Language() { return language; }

std::string_view GlobalLocalisation::LanguageCode()
{
    const Languages::LanguageDefinition* definition = Languages::Find(language);
    return definition ? definition->Code : "";
}

bool GlobalLocalisation::CanUseLanguage(std::string_view name)
{
    return table && table->ContainsLanguage(name) &&
           std::ranges::find(supportedLanguages, name) != supportedLanguages.end();
}

void GlobalLocalisation::SetLanguage(std::string_view name)
{
    if (name == language || !CanUseLanguage(name)) return;
    std::string old = std::exchange(language, std::string(name));
    engine::Canvas::readsFromRight = Languages::RunsFromRight(LanguageCode());
    PreferencesFactory::SetText(LanguageKey, language);
    PreferencesFactory::Delete(DefaultKey);
    GameManager::SafeQueueMessage(LocalisationChangedMessage(language, old));
}

bool GlobalLocalisation::TrySetAllowedLanguage(std::string_view name)
{
    if (!CanUseLanguage(name)) return false;
    SetLanguage(name);
    return true;
}

void GlobalLocalisation::SetLanguageToDefault(bool keepIfAlreadySet)
{
    if (keepIfAlreadySet && !language.empty()) return;
    const std::string last = PreferencesFactory::GetText(LanguageKey);
    if (last != PreferencesFactory::GetText(DefaultKey) && TrySetAllowedLanguage(last)) return;
    // Without a desktop, or in another user's terminal, nobody tells the device's language.
    if ((!locale::IsKnown() && TrySetAllowedLanguage(last)) || TrySetAllowedLanguage(LanguageOfDevice()) ||
        (!supportedLanguages.empty() && TrySetAllowedLanguage(supportedLanguages.front())) ||
        (table && !table->Languages().empty() && TrySetAllowedLanguage(table->Languages().front().Name)))
        PreferencesFactory::SetText(DefaultKey, language);
}

bool GlobalLocalisation::Exists(std::string_view key)
{
    Load();
    return table->ContainsEntry(key);
}

std::optional<std::string> GlobalLocalisation::GetText(std::string_view key, std::string_view inLanguage)
{
    Load();
    const int index = table->GetLanguageIndex(inLanguage.empty() ? language : inLanguage);
    const auto text = table->GetText(key, index);
    if (index < 0 || !text.value_or("").empty()) return text;
    const auto english = table->GetText(key, "English"); // a new language may begin with a few texts
    return english ? english : text;
}

std::string GlobalLocalisation::GetTextOrKey(std::string_view key, std::string_view inLanguage)
{
    return GetText(key, inLanguage).value_or(std::string(key));
}

std::string GlobalLocalisation::FormatText(std::string_view key, const TextParameters& parameters)
{
    return framework::FormatText(GetText(key).value_or(""), parameters);
}

}
