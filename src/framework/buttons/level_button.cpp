#include "framework/buttons/level_button.h"

namespace framework
{

SCENE_FIELDS(LevelButton)

void LevelButton::OnCreate()
{
    starsWon = Child("StarsWon");
    for (int i = 0; Star & star : stars)
    {
        ++i;
        star = {Child(fmt::format("Star{}Won", i)), Child(fmt::format("Star{}NotWon", i))};
    }
    GameItemButton::OnCreate();
}

void LevelButton::SetupDisplay()
{
    GameItemButton::SetupDisplay();
    const auto* level = GetGameItem<Level>();
    if (!level) return;
    if (starsWon) starsWon->SetActive(level->IsUnlocked && level->mode != GameMode::Challenge);
    for (int i = 0; const Star& star : stars)
    {
        const bool isWon = level->IsStarWon(++i);
        if (star.won) star.won->SetActive(isWon);
        if (star.notWon) star.notWon->SetActive(!isWon);
    }
}

}
