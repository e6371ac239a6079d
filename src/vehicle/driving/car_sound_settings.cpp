#include "vehicle/driving/car_sound_settings.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(CarSoundSettings, Idle, Low, High, Gear, Crash, shiftDownRPM, shiftUpRPM, idleRPM, Gears, initialPitch,
             ShiftTimeValue)

void CarSoundSettings::OnCreate()
{
    Newest::OnCreate();
    myCarControl = Owner().GetInParents<VehicleControl>();
    SetUpAudioSources();
}

void CarSoundSettings::SetUpAudioSources()
{
    if (!myCarControl) return;
    for (const Ref<AudioSource>& source : {Idle, Low, High, Gear, Crash})
        if (source) source->group = "CarEngine";
    CarSounds& sounds = myCarControl->carSounds;
    sounds.IdleEngine = Idle;
    sounds.LowEngine = Low;
    sounds.HighEngine = High;
    sounds.CrashSound = Crash;
}

void CarSoundSettings::SetupParameters()
{
    if (!myCarControl) return;
    CarSetting& setting = myCarControl->carSetting;
    setting.idleRPM = idleRPM;
    setting.shiftUpRPM = shiftUpRPM;
    setting.shiftDownRPM = shiftDownRPM;
    setting.gears = Gears;
    myCarControl->initialPitch = initialPitch;
    myCarControl->ShiftTimeValue = ShiftTimeValue;
}

void CarSoundSettings::OnStart()
{
    SetupParameters();
    for (GameScreen show : {GameScreen::VipCrate, GameScreen::GameOver, GameScreen::MainMenu})
        if (OpenScreens::Has(show)) Destroy(&Owner());
}
