#include "framework/dialogs/settings.h"

#include "engine/ui/drop_down.h"
#include "engine/ui/slider.h"
#include "framework/game/game_manager.h"
#include "framework/preferences/preferences_factory.h"
#include "framework/utilities/game_object_helper.h"

namespace framework
{

SCENE_FIELDS(OnButtonClickShowSettings)
SCENE_OPERATIONS(Settings, Show, MusicVolumeChanged, LanguageChanged)

void Settings::GameSetup()
{
    using GameObjectHelper::GetChildComponentOnNamedGameObject;
    DialogInstance = Get<framework::DialogInstance>();
    music = GetChildComponentOnNamedGameObject<Slider>(Owner(), "MusicSlider", true);
    effects = GetChildComponentOnNamedGameObject<Slider>(Owner(), "SfxSlider", true);
    languages = GetChildComponentOnNamedGameObject<DropDown>(Owner(), "LanguageDropdown", true);
}

void Settings::Open()
{
    if (Settings* settings = Instance()) return settings->Show();
    log::Error("The settings can't open: the scene has none, or they are switched off");
}

void Settings::Show()
{
    if (const GameManager* game = GameManager::Instance())
    {
        musicVolumeBefore = game->BackGroundAudioVolume();
        if (music) music->SetSilently(musicVolumeBefore);
        effectVolumeBefore = game->EffectAudioVolume();
        if (effects) effects->SetSilently(effectVolumeBefore);
    }
    if (languages)
    {
        const std::vector<std::string>& names = GlobalLocalisation::SupportedLanguages();
        std::vector<std::string> ownNames; // in its own language, each one can be found from any other
        for (const std::string& name : names)
            ownNames.push_back(GlobalLocalisation::GetTextOrKey("Language.LocalisedName", name));
        const auto current = std::ranges::find(names, GlobalLocalisation::Language());
        languages->SetOptions(std::move(ownNames));
        languages->SetSilently(static_cast<int>(current - names.begin()));
    }
    if (DialogInstance)
        DialogInstance->Show({.DoneCallback = {this, &Settings::DoneCallback}, .DestroyOnClose = false});
}

void Settings::MusicVolumeChanged()
{
    GameManager* game = GameManager::Instance();
    if (game && music) game->SetBackGroundAudioVolume(music->Value());
}

void Settings::LanguageChanged(int index)
{
    const std::vector<std::string>& names = GlobalLocalisation::SupportedLanguages();
    if (index >= 0 && index < static_cast<int>(names.size())) GlobalLocalisation::SetLanguage(names[index]);
}

void Settings::DoneCallback(framework::DialogInstance& dialog)
{
    GameManager* game = GameManager::Instance();
    if (!game) return;
    if (dialog.DialogResult == DialogResultType::Ok)
    {
        if (effects) game->SetEffectAudioVolume(effects->Value());
        PreferencesFactory::Save();
    }
    else
    {
        if (music) music->SetValue(musicVolumeBefore); // what follows the sliders goes back too
        if (effects) effects->SetValue(effectVolumeBefore);
        game->SetBackGroundAudioVolume(musicVolumeBefore);
    }
}

void OnButtonClickShowSettings::OnClick() { Settings::Open(); }

}
