// What situations on the road need besides their stories.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "engine/core/ref.h"
#include "engine/render/running.h"
#include "engine/ui/sprite.h"
#include "framework/localisation/localisable.h"

#include <vector>

// Its objects are there only while the player is near, so that other cars don't wait behind them all the time.
class ShownNear : public engine::Component
{
    COMPONENT(ShownNear)

public:
    std::vector<engine::Ref<engine::Object>> objects;
    float distance = 180; // metres

private:
    void OnFrame() override;
    static void MakeRoom(const engine::Object& object);
};

// Its objects are there only for a driver who comes along the road as it does: what is to be picked up tempts nobody into the
// oncoming lane.
class ShownFromBehind : public engine::Component
{
    COMPONENT(ShownFromBehind)

public:
    std::vector<engine::Ref<engine::Object>> objects;

private:
    void OnFrame() override;
};

// Fades while it would hide somebody who crosses the road, or a car that is in it. Stands on a Canvas with a Group.
class ClearOfOthers : public engine::Component
{
    COMPONENT(ClearOfOthers)

public:
    float radius = 0.6f; // metres

private:
    void OnFrame() override;
    bool Hides(engine::Vector3 eye) const;

    float untilLook = 0; // seconds
    bool hides = false;
};

// On a situation: the sign that stands for it where the player reads what was wrong there, or what a test will ask.
class OwnSign : public engine::Component
{
    COMPONENT(OwnSign)

public:
    engine::Ref<engine::Sprite> sign;
    framework::LocalisableText asks; // only of situations that come in a test

private:
    void OnEnable() override { engine::Running<OwnSign>::Add(*this); }
    void OnDisable() override { engine::Running<OwnSign>::Remove(*this); }
};
