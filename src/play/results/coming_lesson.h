// After a won drive: which one comes next.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/localisation/global_localisation.h"

// Goes where no lesson follows.
class ComingLesson : public Component
{
    COMPONENT(ComingLesson)

public:
    Ref<Image> sign;
    Ref<Text> title, task;
    Ref<Text> untilPrize; // how many lessons are left before one is due
    Ref<Object> progress; // in the career
    Ref<Object> newest;   // the way to the newest lesson, in place of that where the next one is won already

private:
    void OnStart() override;
    void Write();
};

// The next race that costs no entry, or what opens it.
class ComingRace : public Component
{
    COMPONENT(ComingRace)

public:
    Ref<Text> title, name;
    Ref<Object> driveOn; // with the career, where the large button leads to the races

private:
    void OnStart() override;
    void Write();
};
