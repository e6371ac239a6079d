// The career's levels in a row that slides: it glides to the newest one, keeps the marks of the difficulties in step, and
// offers the way back once the player has looked elsewhere.
#pragma once

#include "core/state/modes.h"
#include "engine/ui/box.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "framework/buttons/create_game_item_buttons.h"

// Stands on the scroll view, switched off: the list of buttons switches it on when it is complete.
class GridScroller : public WaitsForItemButtons
{
    COMPONENT(GridScroller)

public:
    Ref<Object> resetScrollButton; // leads back to the newest level
    Ref<Object> Pagination;        // a toggle for each difficulty
    Ref<Text> levelNumber;         // of the next level to play; its parent hides once all are won

    int currentIndex = 0; // the element to glide to
    bool canMove = false; // it is on its way

    void GlideTo(int index);
    void ResetScrollToLastUnlockedLevel();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    int FirstToShow() const;
    void Glide();
    float TargetOf(int index) const; // where the row must stand to show that element in the middle
    int DifficultyInView() const;
    void ShowDifficulty(int difficulty);

    std::vector<Ref<Box>> elements;
    Ref<ScrollView> scroll;
    int newest = 0;
    bool fingerTouched = false; // before that the player has looked nowhere else
};

// The mark of one difficulty below the row: a tap leads to its first level.
class GridLayoutPagination : public Component
{
    COMPONENT(GridLayoutPagination)

public:
    CAMPUSDIFFICULTY Difficulty = CAMPUSDIFFICULTY::NOVICE;
    Ref<GridScroller> hss;

private:
    void OnPointerClick(const Pointer&) override;
};
