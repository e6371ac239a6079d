#include "ui/settings/language_page.h"

#include "core/state/device.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/storage/stored.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle_group.h"
#include "framework/localisation/languages.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(LanguageNames, Language, DisplayName)
SCENE_FIELDS(LanguageNameMapping, LanguageDisplayNames)
SCENE_FIELDS(CreateLanguageButtons, Prefab, DisplayNames, PreviousLanguage)
SCENE_NEEDS(CreateLanguageButtons, Prefab, DisplayNames)
SCENE_OPERATIONS(CreateLanguageButtons, LanguageChanged)
SCENE_FIELDS(LanguageFix)

std::string LanguageNameMapping::GetLanguageDisplayName(std::string_view language) const
{
    const auto found = std::ranges::find(LanguageDisplayNames, language, &LanguageNames::Language);
    return found == LanguageDisplayNames.end() ? "English" : found->DisplayName;
}

void LanguageNameMapping::LoadLanguages()
{
    LanguageDisplayNames.clear();
    for (const std::string& language : GlobalLocalisation::SupportedLanguages())
        LanguageDisplayNames.push_back({language, ""});
}

void CreateLanguageButtons::OnCreate()
{
    for (const std::string& language : GlobalLocalisation::SupportedLanguages())
    {
        const auto* known = framework::Languages::Find(language);
        const std::string name =
            text::ToUpper(DisplayNames->GetLanguageDisplayName(language), known ? known->Code : "");
        Instantiate(*Prefab, &Owner(), [&](Object& made) { // before it is shown, when it joins its group
            made.name = language;
            for (auto* label : made.GetAllInChildren<Text>(true)) label->SetText(name);
            auto& toggle = *made.Get<Toggle>();
            toggle.isOn = language == GlobalLocalisation::Language();
            toggle.group = Get<ToggleGroup>();
            toggle.changed.Add(this, [this, language](bool on) {
                if (on) LanguageChanged(language);
            });
        });
    }
}

void CreateLanguageButtons::LanguageChanged(const std::string& language)
{
    PreviousLanguage = GlobalLocalisation::Language();
    GlobalLocalisation::SetLanguage(language);
    AnalyticsEvent("select_language")
        .With("default_language", text::ToLower(PreviousLanguage))
        .With("change_language", text::ToLower(GlobalLocalisation::Language()))
        .Send();
}

void CreateLanguageButtons::LanguageChanged(int index)
{
    const auto& languages = GlobalLocalisation::SupportedLanguages();
    if (index >= 0 && index < std::ssize(languages)) LanguageChanged(languages[static_cast<size_t>(index)]);
}

std::string_view LanguageFix::LanguageOf(std::string_view locale)
{
    constexpr std::pair<std::string_view, std::string_view> Fixes[] = {
        {"ms_MY", "Malay"}, {"fi_", "Finnish"}, {"fil", "Filipino"}, {"kk", "Kazakh"}};
    for (const auto& [part, language] : Fixes)
        if (locale.find(part) != std::string_view::npos) return language;
    return "";
}

void LanguageFix::OnStart()
{
    const std::string_view language = LanguageOf(KRVGameConstants::CurrentLocale());
    Stored<std::string> chosen{"Language", ""};
    if (language.empty() || chosen.IsSet()) return;
    chosen = std::string(language);
    log::Info("Setting Language to {}", language);
}
