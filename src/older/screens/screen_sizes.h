// Elements that stand elsewhere or have another size on some devices. Each acts once.
#pragma once

#include "engine/core/component.h"
#include "engine/core/ref.h"

class AdjustScaleForLowEnd : public Component
{
    COMPONENT(AdjustScaleForLowEnd)

public:
    float xScale = 1, yScale = 1;

private:
    void OnStart() override;
};

class AdjustScaleForTab : public Component
{
    COMPONENT(AdjustScaleForTab)

public:
    float xScale = 1, yScale = 1;

private:
    void OnStart() override;
};

// On tablets.
class IpadPositionChanger : public Component
{
    COMPONENT(IpadPositionChanger)

public:
    float xposition = 0, yposition = 0, width = 0, height = 0;
    bool setAnchorPosition = false;         // changes the size and nothing else
    bool isIngameNotificationPanel = false; // changes place and size

    static bool IsTablet(); // a large screen with enough pixels

private:
    void OnStart() override;
};

// Away from the camera's notch.
class MoveTtitleInsideIphoneX : public Component
{
    COMPONENT(MoveTtitleInsideIphoneX)

public:
    float xposition = 0;

private:
    void OnEnable() override;
};

class MoveUIInsideIphoneX : public Component
{
    COMPONENT(MoveUIInsideIphoneX)

public:
    float xposition = 0;
};

// The picture of a level that teaches the controls, or pays a bonus, is larger.
class SetNativeSize : public Component
{
    COMPONENT(SetNativeSize)
    void OnStart() override;
};

// Fingers move further on large screens before that is a drag.
class dpi : public Component
{
    COMPONENT(dpi)

public:
    Ref<Object> panel; // none: the object "Canvas"

private:
    void OnStart() override;
};
