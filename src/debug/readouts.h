// What developers read on the screen or in the log while they try things out: ./play --scene TestRoom
#pragma once

#include "engine/core/object.h"
#include "engine/render/line_renderer.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"

#include <array>

// The gear and the revolutions of the player's car.
class ShowCarStats : public Component
{
    COMPONENT(ShowCarStats)

public:
    Ref<Text> Gear, RPM;

private:
    void OnFrame() override;
};

// How sharp the world is drawn, and how long that takes: less with the left control key, more with the left alternate key.
class DynamicResolution : public Component
{
    COMPONENT(DynamicResolution)

public:
    Ref<Text> screenText;
    float maxResolutionWidthScale = 1, maxResolutionHeightScale = 1;
    float minResolutionWidthScale = 0.5f, minResolutionHeightScale = 0.5f;
    float scaleWidthIncrement = 0.1f, scaleHeightIncrement = 0.1f;

    void Fire1() { Step(-1); }
    void Fire2() { Step(1); }

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    void Step(float way);
    std::string Resolution() const;

    float m_widthScale = 1, m_heightScale = 1;
    int m_frameCount = 0;
    std::array<float, 3> frameTimings{}; // milliseconds, the latest first
};

// Writes the share of its time that a good driver needs, and what damage adds to it.
class Caltime : public Component
{
    COMPONENT(Caltime)

public:
    float maxTimeInSeconds = 0, timeRemaining = 0, currentDamage = 0, besttime = 0;

private:
    void OnStart() override;
};

// The brakes of all cars.
class BrakeBoostCustomise : public Component
{
    COMPONENT(BrakeBoostCustomise)

public:
    Ref<Text> value;
    Ref<Slider> slider; // may be missing: begins with what is set

    void SetBrakeBoostPercentage(float percent); // tenths

private:
    void OnCreate() override;
    void Show() const;
};

// Which car the screens after a drive offer next. Hidden until its scene shows it.
class InterimTester : public Component
{
    COMPONENT(InterimTester)

public:
    Ref<Text> testinfo;

    void SimulateInterim();

private:
    void OnCreate() override { Owner().SetActive(false); }
    void OnStart() override { StartRoutine(Show()); }
    Routine Show();
};

// Tries the offer of three cars with coins that nobody has.
class TempUITest : public Component
{
    COMPONENT(TempUITest)

public:
    int coinBalance = 6000;
    Ref<Text> coinText, levelText;

    void AddCoins() { Change(100); }
    void ReduceCoins() { Change(-100); }
    void levelCountIncrease();

private:
    void Change(int by);
};

// Writes whether a car that is locked and was never shown may be offered.
class TempTest : public Component
{
    COMPONENT(TempTest)

private:
    void OnStart() override;
};

// A yellow dot in the upper right corner of its camera's picture, for developers.
class minimap : public Component
{
    COMPONENT(minimap)

private:
    void OnStart() override;
    void OnLateFrame() override;

    Ref<LineRenderer> dot;
};
