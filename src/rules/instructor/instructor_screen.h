// Where the player chooses an instructor: the scene "Instructor", which the menu opens. Each choice is kept at once.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/segmented_control.h"

class InstructorScreen : public Component
{
    COMPONENT(InstructorScreen)

public:
    Ref<SegmentedControl> InstructorControl; // a segment for each group of instructors

    void SetInstructorGroup(int index);
    void LoadNextScene();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;
};

// Shows one of the group that the player has chosen.
class CharacterImageTeamSelection : public Component
{
    COMPONENT(CharacterImageTeamSelection)

public:
    Ref<Sprite> team_one, team_two;

private:
    void OnEnable() override;
};
