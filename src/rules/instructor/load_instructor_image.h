// The instructor whom the player has chosen, by how far the player has come: the face beside the words, which is happy, stern,
// or calm after an accident, and the one who gets in.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/component.h"
#include "engine/render/model.h"
#include "engine/ui/image.h"

struct Instructor
{
    std::string Name;
    Ref<Sprite> Happy, Stern, Calm;
    Ref<Model> Figure;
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

    const Instructor* Chosen() const; // for this level; none where there is no such instructor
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

// On a person.
class InstructorFigure : public Component
{
    COMPONENT(InstructorFigure)

public:
    Ref<InstructorData> instructorData;

private:
    void OnCreate() override;
};
