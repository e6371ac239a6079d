// The dialog with the volumes and the language. The music follows its slider at once; Cancel puts it back.
//
// Below the shown part it looks for the sliders "MusicSlider" and "SfxSlider" and the list "LanguageDropdown".
#pragma once

#include "framework/buttons/on_button_click.h"
#include "framework/dialogs/dialog_instance.h"
#include "framework/game/singleton.h"

namespace engine
{
class DropDown;
class Slider;
}

namespace framework
{

class Settings : public Singleton<Settings>
{
    COMPONENT(Settings)

public:
    Ref<framework::DialogInstance> DialogInstance; // the one on the same object

    static void Open(); // those of the scene; the log says where there are none
    virtual void Show();
    void MusicVolumeChanged();
    void LanguageChanged(int index); // among the supported languages

protected:
    void GameSetup() override;
    virtual void DoneCallback(framework::DialogInstance& dialog);

private:
    Ref<Slider> music, effects;
    Ref<DropDown> languages;
    float musicVolumeBefore = 1, effectVolumeBefore = 1;
};

class OnButtonClickShowSettings : public OnButtonClick
{
    COMPONENT(OnButtonClickShowSettings)

    void OnClick() override;
};

}
