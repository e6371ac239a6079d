// A workbench for cars: every car of the catalogue and every option on it, one after the other. ./play --scene Workbench --developer
#pragma once

#include "debug/cheats.h"
#include "engine/core/object.h"
#include "engine/ui/segmented_control.h"
#include "engine/ui/text.h"
#include "garage/customise/option_kinds.h"

// Puts the next car of the catalogue where it stands.
class CarUITest3D : public CheatModeButtonBase
{
    COMPONENT(CarUITest3D)

public:
    std::string _CarNameToSpawn = "ts_suv_002";
    engine::Ref<engine::Text> name; // of the car, and its place in the catalogue

    void NextCar() { Step(1); }
    void PrevCar() { Step(-1); }

private:
    void OnStart() override;
    void Step(int by);
    void Spawn();

    int _CurrentCarIndex = -1;
};

// Shows one option of a kind after the other on that car.
class CarCustomisationTester : public CheatModeButtonBase
{
    COMPONENT(CarCustomisationTester)

public:
    engine::Ref<engine::Text> label;

    void Choose(int kind); // as OptionKinds lists them
    void Next();
    void Reset();

private:
    void Show();

    int kind = 0, option = -1;
};

// Drops every car once and says which ones fall over or through the ground.
class CarFallTest : public CheatModeButtonBase
{
    COMPONENT(CarFallTest)

public:
    void Begin();

private:
    engine::Routine Walk();
};
