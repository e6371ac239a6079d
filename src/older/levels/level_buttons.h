// Buttons of single levels, and the container that lets them appear one after the other. Their names tell their levels: "7",
// "Level_7".
#pragma once

#include "engine/animation/animator.h"
#include "engine/core/event.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

#include <array>

// Reads by itself how far the player is, see older_progress.h.
class SelectLevelButtons : public Component
{
    COMPONENT(SelectLevelButtons)

public:
    int myButtonNumber = 1; // the number that is its object's name
    Ref<Sprite> star, noStar, lockIcon;
    Ref<Image> star1, star2, star3;
    Ref<Object> locksprite, text, thisButton;
    Ref<Animator> _anim;
    bool isNight = false;

    void TaskOnClick();

private:
    void OnEnable() override;
    void OnStart() override;
    void AskToBePressed() const; // once it is open and not won
};

// Is told how far the player is.
class LevelStatus : public Component
{
    COMPONENT(LevelStatus)

public:
    int stars = 0;
    std::vector<Ref<Object>> star; // three, with an Image each
    Ref<Sprite> StarON, StarOff;
    Ref<Object> LockImg; // its child "lock"
    int CurrentLevelNumber = 0;

    void Unlock();
    void Lock();

private:
    void OnStart() override;
    void SetOpen(bool isOpen);
    void AskToBePressed(bool asks); // else it is darker
};

class AnimatedLevels : public Component
{
    COMPONENT(AnimatedLevels)

public:
    std::array<Ref<Object>, 10> levels; // its children, but for those called "Image"

private:
    void OnEnable() override;
    Routine ActivateLevels();
};
