// The way in of the oldest versions: a picture for two seconds, then a menu with three modes.
#pragma once

#include "engine/core/component.h"

class Introduction : public Component
{
    COMPONENT(Introduction)

public:
    void Leave();

private:
    void OnStart() override;
};

// The scene "Chapters".
class Chapters : public Component
{
    COMPONENT(Chapters)

public:
    void Parking() { Open("Parking Levels"); }
    void Racing() { Open("Racing Levels"); }
    void TimeTrial() { Open("Time Trial"); }
    void Settings() {} // does nothing

private:
    static void Open(const char* scene);
};
