// Fills the pages of a level select with buttons, ten on each, and lets it open with the level that comes next for the player.
#pragma once

#include "core/state/modes.h"
#include "older/levels/level_selection_anim.h"

class LevelPages : public Component
{
    COMPONENT(LevelPages)

public:
    ChapterMode chapter = ChapterMode::Career;
    std::vector<GameMode> modes; // of the levels that stand here; none: all, or those of the next list
    std::vector<int> levels;     // their numbers in the chapter, from 1
    Ref<Object> page, button;    // templates; a button has SelectLevelButtons or a LevelStatus
    Ref<LevelSelectionAnim> pager;

    static constexpr int OnPage = 10;

private:
    void OnCreate() override;
    std::vector<int> Numbers() const; // through the whole game
    void MakeButton(int level, Object& on) const;
    size_t NextFor(const std::vector<int>& all) const; // its place
};
