// Elements made by code, and fingers on them. The screen is 1920 x 1080, so that a unit is a pixel.
#pragma once

#include "engine/app/screen.h"
#include "engine/input/input.h"
#include "engine/ui/box.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"

class InterfaceTest : public EngineTest
{
protected:
    InterfaceTest() { engine::screen::SetSize(1920, 1080); }

    // A coloured rectangle; its anchors are the lower left corner, so that its position and size are pixels.
    engine::Object& Add(std::string name, engine::Rect area, engine::Object* parent = nullptr)
    {
        engine::Object& object = engine::CreateObject(std::move(name), parent ? parent : &canvas.Owner());
        auto& box = object.Add<engine::Box>();
        box.anchors = *engine::Anchors::Named("BottomLeft");
        box.position = {area.x, area.y};
        box.size = {area.width, area.height};
        object.Add<engine::Image>();
        return object;
    }

    // Of somebody who has looked before: what has just appeared takes no clicks.
    void Touch(int finger, engine::input::Phase phase, engine::Vector2 at)
    {
        if (phase == engine::input::Phase::Began) Seconds(0.32f);
        engine::input::SendTouch(finger, phase, at);
        Frames(1);
    }
    void Tap(engine::Vector2 at)
    {
        Touch(1, engine::input::Phase::Began, at);
        Touch(1, engine::input::Phase::Ended, at);
    }

    engine::Canvas& canvas = engine::CreateObject("Canvas").Add<engine::Canvas>();
};
