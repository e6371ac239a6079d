// The face of the instructor beside the words: happy, stern, or calm after an accident; and dressed for how far the player
// has come.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/component.h"
#include "engine/ui/image.h"

struct Instructor
{
    std::string Name;
    Ref<Sprite> Happy, Stern, Calm;
};

struct InstructorGroup
{
    std::string GroupName;
    std::vector<Instructor> Instructors; // for the first levels, for those after them, and for the last
};

class InstructorData : public DataAsset
{
    SCENE_CLASS(InstructorData)

public:
    std::vector<InstructorGroup> InstructorGroups; // the player chooses one

    // None where there is no such instructor.
    const Instructor* Find(int group, int index) const;
};

class LoadInstructorImage : public Component
{
    COMPONENT(LoadInstructorImage)

public:
    bool showHappy = false;     // whatever the mood is
    Ref<Image> InstructorImage; // none: that of its own object
    Ref<InstructorData> instructorData;

    void SetProperInstructorMood();

private:
    void OnEnable() override { SetProperInstructorMood(); }
};
