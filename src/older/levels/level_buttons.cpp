/*
 * Dresses level buttons as locked, open or won. SelectLevelButtons looks up the stored progress
 * itself, while LevelStatus waits for its owner to set stars and then call Unlock or Lock. Both
 * take their number from the object's name. AnimatedLevels hides its children when it is enabled
 * and brings them back one by one.
 */
#include "older/levels/level_buttons.h"

#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "levels/show.h"
#include "older/hub/older_menu.h"
#include "older/levels/older_progress.h"

#include <regex>

SCENE_FIELDS(SelectLevelButtons, myButtonNumber, star, noStar, lockIcon, star1, star2, star3, locksprite, text,
             thisButton, _anim, isNight)
SCENE_OPERATIONS(SelectLevelButtons, TaskOnClick)
SCENE_FIELDS(LevelStatus, stars, star, StarON, StarOff, LockImg, CurrentLevelNumber)
SCENE_OPERATIONS(LevelStatus, Unlock, Lock)
SCENE_FIELDS(AnimatedLevels)

namespace
{
// The whole name must be letters or underscores followed by one to six digits: "Level_12" gives
// 12, while "Level 12" and "Image" give 0, which stands for no number. Six digits at most keep
// std::stoi within an int.
int NumberIn(const std::string& name)
{
    static const std::regex number("[A-Za-z_]*([0-9]{1,6})");
    std::smatch found;
    return std::regex_match(name, found, number) ? std::stoi(found[1]) : 0;
}
}

// ---- SelectLevelButtons

void SelectLevelButtons::OnEnable() { AskToBePressed(); }

void SelectLevelButtons::AskToBePressed() const
{
    if (_anim && older_progress::Of(myButtonNumber) == 1) _anim->Play("pingpong");
}

void SelectLevelButtons::OnStart()
{
    auto* button = Get<Button>();
    button->clicked.Add(this, &SelectLevelButtons::TaskOnClick);
    if (const int number = NumberIn(Owner().name)) myButtonNumber = number;
    if (!_anim) _anim = Get<Animator>();

    const int reached = older_progress::Of(myButtonNumber);
    // Level 1 counts as open even while nothing is stored for it.
    const bool isLocked = reached == 0 && myButtonNumber != 1, isWon = reached > 1;
    button->SetInteractable(!isLocked);
    Show(locksprite, isLocked);
    if (isLocked || isWon) Show(text, isWon);
    const Ref<Image>* images[]{&star1, &star2, &star3};
    for (int i = 0; i < 3; ++i)
    {
        Image* image = *images[i];
        if (!image) continue;
        if (isLocked) image->Owner().SetActive(false);
        // A level won with two stars has reached 3, so images 0 and 1 get the star (3 > 1, 3 > 2)
        // and image 2 keeps its sprite.
        if (reached > i + 1) image->sprite = star;
    }
    // OnEnable asks too, but perhaps before the number and the animator were found above.
    AskToBePressed();
}

void SelectLevelButtons::TaskOnClick() { OlderMenu::ShowLoading(); }

// ---- LevelStatus

void LevelStatus::OnStart()
{
    CurrentLevelNumber = NumberIn(Owner().name);
    if (!LockImg) LockImg = Owner().Find("lock");
}

void LevelStatus::Unlock()
{
    SetOpen(true);
    // With a number of stars out of range the button is open already, but its star pictures stay
    // as they are.
    if (stars < 0 || stars > 3) return;
    for (int i = 0; i < std::ssize(star); ++i)
        if (auto* image = star[i] ? star[i]->Get<Image>() : nullptr) image->sprite = i < stars ? StarON : StarOff;
    AskToBePressed(stars == 0);
}

void LevelStatus::Lock()
{
    SetOpen(false);
    AskToBePressed(false);
}

void LevelStatus::SetOpen(bool isOpen)
{
    if (!LockImg) LockImg = Owner().Find("lock"); // its first frame may be still to come
    Show(LockImg, !isOpen);
    if (auto* button = Get<Button>()) button->SetInteractable(isOpen);
    for (const auto& each : star) Show(each, isOpen);
}

void LevelStatus::AskToBePressed(bool asks)
{
    if (auto* animator = Get<Animator>()) animator->SetEnabled(asks);
    if (auto* image = Get<Image>(); image && !asks) image->color = Color(0, 0, 0, 0.58f);
}

// ---- AnimatedLevels

void AnimatedLevels::OnEnable()
{
    // An empty entry ends the loop in ActivateLevels, so none may be left from an earlier time.
    levels.fill({});
    size_t count = 0;
    for (Object* child : Owner().Children())
    {
        if (child->name == "Image" || count == levels.size()) continue;
        levels[count++] = *child;
        child->SetActive(false);
    }
    // A routine from an earlier enabling would go on showing children that were hidden just now.
    StopRoutines();
    StartRoutine(ActivateLevels());
}

Routine AnimatedLevels::ActivateLevels()
{
    for (size_t i = 0; i < levels.size() && levels[i]; ++i)
    {
        co_await Seconds(0.06f);
        Show(levels[i], true);
    }
}
