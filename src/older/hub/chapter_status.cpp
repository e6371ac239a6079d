/*
 * Shows a card of the hub as open or locked, and passes a tap on to one of three actions. IsOpen
 * decides both the look and the tap. Refresh counts the stars of the card's lessons before it
 * writes any text, and hides the toast at the end.
 */
#include "older/hub/chapter_status.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "framework/localisation/localisable.h"
#include "levels/level_data_manager.h"
#include "levels/show.h"

SCENE_FIELDS(ChapterStatus, unlockKey, isLicence, Stars_achived, totalStarsForThisChapter, stars_required, lessons,
             lockcondition, lockImage, starImage, lockStar, lockStatus, toast, blip, _totalstars, locked, reached, open)
SCENE_OPERATIONS(ChapterStatus, Tap, Refresh, showtoast, HideToast)

static constexpr std::string_view FreeDriveCard = "unlockFree";

// The hub and the level end store the free drive under another key than its card's.
bool ChapterStatus::IsOpen() const
{
    // Only a stored 1 counts as open.
    const auto isSet = [](std::string_view key) { return preferences::GetInt(key) == 1; };
    return isLicence || isSet(unlockKey) || (unlockKey == FreeDriveCard && isSet("IsFreeDriveUnlocked"));
}

void ChapterStatus::Tap()
{
    // Enough stars don't open the card by themselves: with 30 required, 29 lead to `locked` and 30
    // to `reached`.
    const bool isReached = KRVGameConstants::CollectedStars >= stars_required;
    IsOpen() ? open() : isReached ? reached() : locked();
}

void ChapterStatus::Refresh()
{
    CountStars();
    const bool isOpen = IsOpen();
    const std::string stars = fmt::format("{}/{}", Stars_achived, totalStarsForThisChapter);
    // An open card shows won and possible stars, such as 12/30, a locked one just the number
    // required.
    Write(0, isOpen ? stars : std::to_string(stars_required));
    // A licence card has only the first line to fill, and its pictures stay as they are.
    if (isLicence) return;
    if (!isOpen) Write(1, LocalisableText::CreateLocalised("NEED {0}").FormatValue({stars_required}));
    Show(lockImage, !isOpen);
    Show(starImage, isOpen);
    Show(lockStar, !isOpen);
    if (isOpen && (unlockKey == FreeDriveCard || totalStarsForThisChapter == 0)) Show(lockStatus, false);
    HideToast();
}

void ChapterStatus::CountStars()
{
    const World* career = WorldOf(ChapterMode::Career);
    // Leaves before the reset below, so that the numbers set beforehand stay where nothing can be
    // counted.
    if (lessons.empty() || !career || !career->Levels) return;
    // Starts from zero, or each Refresh would add the same stars again.
    Stars_achived = totalStarsForThisChapter = 0;
    for (const auto& level : career->Levels->Items)
        if (std::ranges::count(lessons, level->mode))
        {
            Stars_achived += level->StarsWonCount();
            totalStarsForThisChapter += level->StarTotalCount;
        }
}

void ChapterStatus::Write(size_t line, const std::string& text) const
{
    // A card may have fewer lines than are written; missing ones are skipped.
    if (line < lockcondition.size() && lockcondition[line]) lockcondition[line]->SetText(text);
}

Routine ChapterStatus::showtoast(float seconds)
{
    // A call while the toast is up ends here and doesn't prolong it.
    if (isToastUp) co_return;
    isToastUp = true;
    Show(toast, true);
    co_await Seconds(seconds);
    HideToast();
}

void ChapterStatus::HideToast()
{
    // Cleared here too, so that the toast can be shown again after Refresh has hidden it.
    isToastUp = false;
    Show(toast, false);
}
