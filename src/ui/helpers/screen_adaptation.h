// What kind of screen the game runs on, how sharp the world is drawn on weak devices, and elements that stand elsewhere or
// have another size on some screens.
#pragma once

#include "engine/ui/box.h"
#include "framework/game/singleton.h"

// Width to height, by the resolution that stands for it.
enum class ScreenAspect {
    ASPECT_3_2,
    ASPECT_4_3,
    ASPECT_5_3,
    ASPECT_16_9,
    ASPECT_16_10,
    ASPECT_80_47,
    ASPECT_128_69,
    ASPECT_128_75,
    ASPECT_427_240,
    ASPECT_2048_1536,
    ASPECT_2160_1080,
    ASPECT_2436_1125,
    ASPECT_2400_1080
};

class DeviceSize : public Component
{
    COMPONENT(DeviceSize)

public:
    static inline ScreenAspect m_curAspectRatio = ScreenAspect::ASPECT_3_2; // the last one that matched
    static inline float screenWidth = 0, screenHeight = 0;                  // inches
    static inline double devSize = 0;                                       // inches from corner to corner

    static bool isAspectRatio(int width, int height); // of the screen, or nearly so
    static void detectAspectRatio();
    static bool isPhone(); // not larger than 6.5 inches

private:
    void OnCreate() override;
};

// Weak devices draw the world with fewer pixels than the screen has. The interface stays sharp, and the window as it is.
class ScreenResManager : public SingletonPersistant<ScreenResManager>
{
    COMPONENT(ScreenResManager)

public:
    float lowResPercent = 0.6f,
          midResPercent = 0.7f; // parts of the screen's width, by the device's tier; the best draw all
    int maxpixelWidth = 960;

    void ChangeResolution() const;
    void RevertResolution() const;
    float SharpnessFor(int tier, int screenWidth) const; // the part of the screen's width that is drawn

private:
    void OnStart() override { ChangeResolution(); }
};

// ---- Elements; each acts once

// In a window that is higher than wide it stands elsewhere: what is side by side else, one below the other.
class InUprightWindow : public Component
{
    COMPONENT(InUprightWindow)

public:
    Vector2 position{0}; // of its box
    Vector2 size{0};     // the same; 0: as usual
    Vector3 rotation{0}; // of what has no box, such as a camera; degrees

private:
    void OnEnable() override { OnFrame(); }
    void OnFrame() override;

    bool isUpright = false; // then the fields hold what is usual
};

// A button in the middle while the one beside it isn't offered.
class CentredWhenAlone : public Component
{
    COMPONENT(CentredWhenAlone)

public:
    Ref<Object> neighbour;

private:
    void OnEnable() override { OnFrame(); }
    void OnFrame() override;

    bool isAlone = false;
    float other = 0; // where it would stand else, across
};
