/*
 * Builds the pages of a level select when it is created. Stored progress is caught up first,
 * because the buttons and the choice of page both read it. Numbers then picks the levels,
 * MakeButton puts each on a page, and the page with the next level is stored for the pager to
 * open.
 */
#include "older/levels/level_pages.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/ui/text.h"
#include "levels/level_data_manager.h"
#include "older/levels/level_buttons.h"
#include "older/levels/level_select.h"
#include "older/levels/older_progress.h"

SCENE_FIELDS(LevelPages, chapter, modes, levels, page, button, pager)
SCENE_NEEDS(LevelPages, page, button, pager)

void LevelPages::OnCreate()
{
    older_progress::CatchUp();
    const std::vector<int> all = Numbers();
    for (size_t i = 0; i < all.size(); ++i)
    {
        // Buttons 0, 10, 20 and so on begin a new page, so 23 levels make three.
        if (i % OnPage == 0)
        {
            pager->panels.emplace_back(Instantiate(*page, &Owner()));
            pager->panels.back()->SetActive(i == 0);
        }
        MakeButton(all[i], *pager->panels.back());
    }
    pager->Page() = static_cast<int>(NextFor(all)) / OnPage;
}

std::vector<int> LevelPages::Numbers() const
{
    std::vector<int> all;
    const World* world = WorldOf(chapter);
    if (!world || !world->Levels) return all;
    for (const auto& level : world->Levels->Items)
    {
        // The lists count within the chapter, the result through the whole game: if a chapter
        // began at 41, level 43 would be its 3. A level must pass both filters, and an empty one
        // lets it through.
        const int number = level->Number - FirstLevelOf(chapter) + 1;
        const bool isListed = levels.empty() || std::ranges::count(levels, number) > 0;
        if (isListed && (modes.empty() || std::ranges::count(modes, level->mode) > 0)) all.push_back(level->Number);
    }
    return all;
}

void LevelPages::MakeButton(int level, Object& on) const
{
    // The name is set in the callback because the button's components read their level from it.
    Object& made = Instantiate(*button, &on, [&](Object& before) { before.name = fmt::format("Level_{}", level); });
    if (auto* number = made.Find("Number")) number->Get<Text>()->SetText(level - FirstLevelOf(chapter) + 1);
    made.Get<Button>()->clicked.Add(&*pager, [select = Ref(Owner().GetInParents<LevelSelect>()), name = made.name] {
        if (select) select->StartLevel(name);
    });
    if (auto* status = made.Get<LevelStatus>())
    {
        const int reached = older_progress::Of(level);
        // Reached 3 means two stars; 0 and 1 both mean none. Unlock draws the stars, so they are
        // set before it.
        status->stars = std::max(reached - 1, 0);
        reached > 0 ? status->Unlock() : status->Lock();
    }
}

// After the level that was played last, where that is open; else the newest one that is.
size_t LevelPages::NextFor(const std::vector<int>& all) const
{
    const auto isOpen = [&](size_t place) { return place < all.size() && older_progress::Of(all[place]) > 0; };
    const World* world = WorldOf(chapter);
    const Level* last = world && world->Levels ? world->Levels->Selected() : nullptr;
    const size_t place = std::ranges::find(all, last ? last->Number : 0) - all.begin();
    // isOpen checks the range as well, so place + 1 may lie past the end.
    for (const size_t each : {place + 1, place})
        if (place < all.size() && isOpen(each)) return each;
    for (size_t each = all.size(); each > 0; --each)
        if (isOpen(each - 1)) return each - 1;
    return 0;
}
