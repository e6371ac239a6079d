// Statistics of the menu's tabs. Each belongs to a chapter, which the player chooses with it.

#include "core/once.h"
#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "services/statistics.h"
#include "ui/menu/menu_bottom_toggle.h"

using namespace KRVGameConstants;

namespace
{

AnalyticsEvent SelectChapter(const char* action)
{
    const std::string car = CurrentCar;
    AnalyticsEvent event("select_chapter");
    event.With("content_name", ChapterPlayed()).With("action", action).With("item_name", car);
    if (const auto cars = CarDynamicData::Instance())
        event.With("item_no", cars->GetCurrentCarNumber(car))
            .With("item_category", std::string(EnumName(cars->GetCurrentCarCategory(car))));
    return event;
}

// The first time that the player taps it.
void TellFirstTap(const char* key)
{
    if (!Once(key)) return;
    for (const char* event : {key, "display_ftue_level_select_screen"})
        AnalyticsEvent(event).With("action", "shown").Send();
}

LISTENS(MenuBottomToggle::careerTapped, [](const char* action) {
    TellFirstTap("display_ftue_my_career");
    SelectChapter(action).Send();
})
LISTENS(MenuBottomToggle::racesTapped, [] { TellFirstTap("display_ftue_my_challenge"); })
LISTENS(MenuBottomToggle::levelsOpened, [] { SelectChapter("play").Send(); })

void TellFirstChapter(const std::string& chapter, const char* name)
{
    AnalyticsEvent("ftue").With("chapter_name", chapter).Send();
    AnalyticsEvent("ftue_chapter_name").With("content_name", name).Send();
}

LISTENS(MenuBottomToggle::opened, [](MENUSTATE tab) {
    const bool isFreeDrive = tab == MENUSTATE::FreeDrive_Menu, isRaces = tab == MENUSTATE::Challenge_Menu;
    if (!isFreeDrive && !isRaces && tab != MENUSTATE::Campus_Menu) return;
    const bool isFirstChoice = Once("FTUE_chapter_select");
    if (isFirstChoice && isRaces) TellFirstChapter("tap", "challenge");
    if (!isFreeDrive) return;
    if (isFirstChoice)
    {
        TellFirstChapter(ChapterPlayed(), "open_world");
        KRVFirebaseEventsManager::FTUEChapterName("open_world");
    }
    SelectChapter("shown").With("chapter_state", IsChapterUnlocked(chapterMode) ? "unlocked" : "locked").Send();
})

}
