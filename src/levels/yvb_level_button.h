// The button of a level of the career: its number, what kind of level it is, and a glow on the newest one. A tap plays it.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/buttons/level_button.h"

class YVBLevelButton : public LevelButton
{
    COMPONENT(YVBLevelButton)

public:
    Ref<Text> LevelStatus;    // shown on levels that can be played
    Ref<Text> LevelNumber;    // within the chapter
    Ref<engine::Image> Place; // a picture of the street that a lesson is about: tools/pictures/lessons.py
    Ref<Object> Glow;
    Ref<Object> multiPlayerWin, multiPlayerLose; // how a race ended
    Ref<engine::Sprite> BonusSprite, extremeSprite, nightSprite;

    void SetupDisplay() override;

protected:
    void ClickUnlocked() override;

private:
    void OnFrame() override;
    void ShowPicture(const Level& level);

    std::string unread; // the picture of Place, until the player sees the card
    float seen = 0;     // seconds
};
