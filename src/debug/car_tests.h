// A workbench for cars: every car of the catalogue and every option on it, one after the other. ./play --scene Workbench --developer
#pragma once

#include "debug/cheats.h"
#include "engine/core/object.h"
#include "engine/ui/segmented_control.h"
#include "garage/catalogue/all_cars_container.h"
#include "garage/catalogue/car_spawner.h"
#include "garage/customise/option_kinds.h"
#include "older/screens/small_displays.h"

// Puts the next car of the catalogue where it stands; in a scene with spawners, where these do.
class CarUITest3D : public CheatModeButtonBase
{
    COMPONENT(CarUITest3D)

public:
    std::string _CarNameToSpawn = "ts_suv_002";
    engine::Ref<engine::Text> name; // of the car, and its place in the catalogue
    std::vector<engine::Ref<CarSpawner>> _Spawners;

    void NextCar() { Step(1); }
    void PrevCar() { Step(-1); }

private:
    void OnCreate() override;
    void OnStart() override;
    void Step(int by);
    void Spawn();
    bool SpawnElsewhere() const; // false: there are no spawners

    int _CurrentCarIndex = -1;
};

// Tries the options of one kind on that car, and looks at it from where they are seen best.
class CarCustomisationTester : public CheatModeButtonBase
{
    COMPONENT(CarCustomisationTester)

public:
    engine::Ref<engine::SegmentedControl> OptionControl; // its segments are the first options of the kind
    engine::Ref<ColorPicker>
        SpoilerColorPicker; // may be missing: begins with the colour that a spoiler has on this car
    engine::Ref<engine::Button> ResetButton;
    CustomiseOptions CurrentMode = CustomiseOptions::COLORS;
    engine::Ref<engine::Text> label;

    void SetColorOption(bool on) { SetOption(on, CustomiseOptions::COLORS); }
    void SetDecalOption(bool on) { SetOption(on, CustomiseOptions::DECALS); }
    void SetRimOption(bool on) { SetOption(on, CustomiseOptions::RIMS); }
    void SetNeonOption(bool on) { SetOption(on, CustomiseOptions::NEONS); }
    void SetSpoilerOption(bool on) { SetOption(on, CustomiseOptions::SPOILERS); }
    void ResetOptions(CustomiseOptions kind); // colours stay: a car always has one

    void EnableFreeCam();
    void RevertBackCam(); // in two seconds
    void PreviousCam() const;

private:
    void SetOption(bool on, CustomiseOptions kind);
    void Show(int option) const;
};

// Drops every car once and says which ones fall over or through the ground. In a level each of them is the player's while it stands
// there; after the last one that level is won, and the next one has its turn. Its children, such as a camera, are there meanwhile.
class CarFallTest : public CheatModeButtonBase
{
    COMPONENT(CarFallTest)

public:
    engine::Ref<AllCarsContainer> carsContainer; // whose first slot they fall on; none: the level's, or this object
    std::vector<std::string> carNames;           // none: the whole catalogue
    int totalNumOfCars = 0;                      // of these; 0: all
    bool autoStart = false;
    int counter = 0;                  // the car that has its turn
    engine::Ref<engine::Object> temp; // as it was dropped
    int lastProblemCarNum = -1;       // the last one that fell over
    bool loggedProblem = false;       // and whether there was any
    bool localKeyPressAgain = false;
    engine::Event<std::string> dropped; // its id; empty after the last one

    void Begin();
    void keyPress() { localKeyPressAgain |= autoStart; }

private:
    void OnStart() override;
    engine::Routine Walk();
    engine::Routine Drop(std::string id);
};

// Leafs through the cars that screens offer, where a menu shows the player's.
class MainMenuCarSpawnTest : public CheatModeButtonBase
{
    COMPONENT(MainMenuCarSpawnTest)

public:
    int index = 0;
    engine::Ref<CarSpawner> carSpawner;
    engine::Ref<engine::Object> spawnPoint;            // as high as each car needs it
    bool isNextPressed = false, isPrevPressed = false; // older scenes set them
    engine::Event<std::string> shown;                  // its place among the offers, and its id

    void Next();
    void Prev();

private:
    void OnStart() override;
    void Spawn() const;
};
