// Single parts of the game by themselves, to be tried out: ./play --scene TestRoom
#pragma once

#include "core/update/core_mono_beh.h"
#include "engine/core/assets.h"
#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/render/material.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "older/screens/small_displays.h"
#include "traffic/cars/traffic.h"

// Fills a bar in two seconds.
class SliderTest : public Component
{
    COMPONENT(SliderTest)

public:
    Ref<Slider> slider;
    float xpValue = 0, trget = 0.8f;
    Ref<Object> glow; // until it is full

private:
    void OnStart() override { StartRoutine(Fill()); }
    Routine Fill();
};

// Takes the colour of a picker, and names it.
class Demo1 : public Component
{
    COMPONENT(Demo1)

public:
    Ref<ColorPicker> cPicker;

private:
    void OnFrame() override;
};

// Four fingers at once: the next colour.
class ColorChanger : public Component
{
    COMPONENT(ColorChanger)

public:
    int curColor = 0;
    std::vector<Color> myColors;
    Ref<Material> myMaterial;
    bool colorChanged = false; // until all fingers have gone

private:
    void OnFrame() override;
};

// Walks by the arrow keys.
class PlayerMove : public Component
{
    COMPONENT(PlayerMove)

public:
    float speed = 5;             // metres per second
    bool worldDirection = false; // up is north; else away from the camera
    bool rotatePlayer = true;
    Event<> spaceAction, enterAction;

private:
    void OnFrame() override;
};

// Leads from a start to any other place.
class DynamicArrowTest : public Component
{
    COMPONENT(DynamicArrowTest)

public:
    Ref<Object> StartPoint, ReachedPopup;

    void SetEndPoint(Object* point);
    Routine ShowReachedPopup();

private:
    void OnStart() override;
};

// How far the spawner beside it shows cars: W for far, S for near.
class DynamicRange : public Component
{
    COMPONENT(DynamicRange)

public:
    Ref<Traffic> tst; // none: the one beside it

private:
    void OnFrame() override;
};

namespace CoreFramework::Tests
{

// Counts by time in the update queues.
class TestBehaviour : public CoreMonoBeh
{
    COMPONENT(TestBehaviour)

public:
    float UpdateValue = 0, UpdateRand = 0, FixedValue = 0, FixedRand = 0;

private:
    void CoreInitSetup() override;
    void CoreAwake() override;
    void CoreUpdate() override;
    void CoreFixedUpdate() override;
};

}

// Asks every ten seconds, from a key on, for what it can't do: the log says so.
class Invoker : public Component
{
    COMPONENT(Invoker)

public:
    void DownloadComplete();

private:
    void OnFrame() override;
};

class tempCar : public Component
{
    COMPONENT(tempCar)

private:
    void OnStart() override { DestroyLater(&Owner(), 5); }
};

// Named switches, as a data asset.
struct PragmaData
{
    std::string name;
    bool val = false;

    Color ShownAs() const { return val ? Color(0, 1, 0, 1) : Color(1, 0, 0, 1); }
};

class Pragmas : public DataAsset
{
    SCENE_CLASS(Pragmas)

public:
    std::vector<PragmaData> pData;
};
