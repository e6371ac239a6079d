#include "levels/grid_scroller.h"

#include "core/once.h"
#include "core/state/city_level.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/toggle.h"
#include "framework/items/world.h"
#include "levels/level_data_manager.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(GridScroller, resetScrollButton, Pagination, levelNumber)
SCENE_OPERATIONS(GridScroller, ResetScrollToLastUnlockedLevel)
SCENE_FIELDS(GridLayoutPagination, Difficulty, hss)

using namespace KRVGameConstants;

namespace
{

constexpr float GlideSpeed = 5.5f; // shares of the way that are covered in a second
constexpr float Arrived = 0.5f;    // units

// Of an element, from the beginning of its row.
float MiddleOf(const Box& element)
{
    const float middle = element.Area().Center().x + element.Owner().LocalPosition().x;
    return element.IsTurned() ? -middle : middle;
}

bool HasTouch(input::Phase phase)
{
    return std::ranges::any_of(input::Touches(), [&](const input::Touch& touch) { return touch.phase == phase; });
}

// In the row, of the difficulty's first level.
int PlaceOfFirst(CAMPUSDIFFICULTY difficulty)
{
    const int number = LevelDataManager::Instance()->GetFirstLevelNumberForDifficulty(difficulty);
    return std::max(number - FirstLevelOf(ChapterMode::Career), 0);
}

const CampusLevel* LevelAt(int index)
{
    const auto* levels = ManagerOf<Level>();
    return levels && index >= 0 && index < std::ssize(levels->Items)
               ? dynamic_cast<const CampusLevel*>(levels->Items[index].get())
               : nullptr;
}

}

void GridScroller::OnCreate()
{
    scroll = Get<ScrollView>();
    if (resetScrollButton) resetScrollButton->SetActive(false);
    if (!levelNumber) return;
    const int next = levels::LastUnlocked(ChapterMode::Career); // whatever was driven once more, or raced, meanwhile
    levelNumber->SetText(next);
    levelNumber->Owner().Parent()->SetActive(next < LevelNumbers(ChapterMode::Career).Max);
}

void GridScroller::OnStart()
{
    for (Object* child : scroll->content->Owner().Children())
        if (Box* box = child->Get<Box>()) elements.push_back(box);
    if (Once("FTUE_chapter_select")) AnalyticsEvent("ftue").With("content_name", "tap").SendWithNext();
    newest = LevelDataManager::Instance()->GetLastUnlockedLevelRelative(chapterMode) - 1;
    GlideTo(FirstToShow());
}

// The newest level, where it belongs to the difficulty that the player has tapped; else that one's first.
int GridScroller::FirstToShow() const
{
    const auto game = GameManager::Instance();
    const IntVariable* chosen = game ? game->Variables.GetInt("CampusDifficulty") : nullptr;
    const CampusLevel* level = LevelAt(newest);
    if (!chosen || !level || static_cast<int>(level->Difficulty) == chosen->Value) return newest;
    return PlaceOfFirst(static_cast<CAMPUSDIFFICULTY>(chosen->Value));
}

void GridScroller::OnFrame()
{
    if (elements.empty()) return;
    if (HasTouch(input::Phase::Began)) canMove = false; // the player takes over
    if (canMove)
        Glide();
    else if (std::abs(scroll->Velocity().x) >= 1)
        ShowDifficulty(DifficultyInView());
    fingerTouched |= HasTouch(input::Phase::Ended);
    const bool isFar = std::abs(scroll->content->position.x - TargetOf(newest)) > 3 * elements.front()->Size().x;
    if (resetScrollButton) resetScrollButton->SetActive(fingerTouched && !canMove && isFar);
}

float GridScroller::TargetOf(int index) const
{
    const float window = Get<Box>()->Size().x, row = scroll->content->Size().x;
    const Box& element = *elements[std::clamp(index, 0, static_cast<int>(elements.size()) - 1)];
    return std::clamp(window / 2 - MiddleOf(element), std::min(window - row, 0.0f), 0.0f);
}

void GridScroller::Glide()
{
    scroll->Stop();
    float& x = scroll->content->position.x;
    const float target = TargetOf(currentIndex);
    x += (target - x) * std::min(time::Delta() * GlideSpeed, 1.0f);
    if (std::abs(target - x) < Arrived) canMove = false;
    ShowDifficulty(DifficultyInView());
}

void GridScroller::GlideTo(int index)
{
    currentIndex = index;
    canMove = true;
}

void GridScroller::ResetScrollToLastUnlockedLevel() { GlideTo(newest); }

// A difficulty may begin in the lower row of a column: there the level counts to which the player was led.
int GridScroller::DifficultyInView() const
{
    const float middle = Get<Box>()->Size().x / 2 - scroll->content->position.x;
    const auto inView = std::ranges::find_if(
        elements, [&](const Ref<Box>& element) { return MiddleOf(*element) + element->Size().x / 2 >= middle; });
    const bool isLedThere = inView != elements.end() && MiddleOf(*elements[currentIndex]) == MiddleOf(**inView);
    const CampusLevel* level = LevelAt(isLedThere ? currentIndex : static_cast<int>(inView - elements.begin()));
    return level ? static_cast<int>(level->Difficulty) : 0;
}

void GridScroller::ShowDifficulty(int difficulty)
{
    if (!Pagination) return;
    const auto marks = Pagination->Children();
    for (int i = 0; i < std::ssize(marks); ++i)
        if (Toggle* mark = marks[i]->Get<Toggle>(); mark && mark->isOn != (i == difficulty))
            mark->SetOn(i == difficulty);
}

void GridLayoutPagination::OnPointerClick(const Pointer&) { hss->GlideTo(PlaceOfFirst(Difficulty)); }
