#include "levels/yvb_level_button.h"

#include "core/once.h"
#include "core/state/city_level.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/ui/box.h"
#include "engine/ui/image.h"
#include "framework/items/world.h"
#include "levels/level_data_manager.h"
#include "levels/show.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(YVBLevelButton, LevelStatus, LevelNumber, Place, Glow, multiPlayerWin, multiPlayerLose, BonusSprite,
             extremeSprite, nightSprite)

using namespace KRVGameConstants;

namespace
{

// The entry pass has said where the player comes from.
void ChooseFreeDrive(FreeDriveModes drive)
{
    freeDriveMode = drive;
    AnalyticsEvent("select_mode")
        .With("content_name", ChapterPlayed())
        .With("mode_name", text::ToLower(EnumName(drive)))
        .With("action", "tap")
        .Send();
}

// Of a new player's very first tap on the first level of its kind.
void TellFirstTap(GameMode mode)
{
    struct Tap
    {
        GameMode mode;
        const char *key, *parameter, *event;
    };
    for (const Tap& tap :
         {Tap{GameMode::Campus, "FTUE_tap_level_1", "campus_tap_level_1", "campus_ftue_tap_level_1"},
          Tap{GameMode::Night, "NightFTUE_tap_level_1", "night_tap_level_1", "night_ftue_tap_level_1"},
          Tap{GameMode::Extreme, "ExtremeFTUE_tap_level_1", "extreme_tap_level_1", "extreme_ftue_tap_level_1"}})
    {
        if (tap.mode != mode || !Once(tap.key)) continue;
        AnalyticsEvent("ftue").With(tap.parameter, "tap").SendWithNext();
        AnalyticsEvent(tap.event).With("tap", "tap").SendWithNext();
    }
}

}

void YVBLevelButton::SetupDisplay()
{
    LevelButton::SetupDisplay();
    const auto* level = GetGameItem<Level>();
    const auto* world = SelectedOf<World>();
    if (!level || !world) return;
    const auto chapter = static_cast<ChapterMode>(world->Number - 1);
    const auto levels = LevelDataManager::Instance();
    const int newest = levels ? levels->GetLastUnlockedLevel(chapter) : 0;

    if (LevelStatus) LevelStatus->Owner().SetActive(level->IsUnlocked);
    if (LevelNumber) LevelNumber->SetText(level->Number - FirstLevelOf(chapter) + 1);
    Show(Glow, level->Number == newest && level != world->Levels->Items.back().get());
    ShowPicture(*level);
}

void YVBLevelButton::ShowPicture(const Level& level)
{
    const std::string race = "M_L_" + std::to_string(level.Number - FirstLevelOf(ChapterMode::Challenge) + 1) + "_Win";
    const bool isRaced = level.mode == GameMode::Challenge && preferences::Has(race);
    Show(multiPlayerWin, isRaced && preferences::GetInt(race) == 1);
    Show(multiPlayerLose, isRaced && preferences::GetInt(race) != 1);
    if (Place)
    {
        static const std::vector<std::string> lessons = resources::List<engine::Sprite>("Pictures/Lessons");
        const auto own = std::ranges::find(lessons, fmt::format("Pictures/Lessons/{}", level.Number));
        Place->Owner().SetActive(own != lessons.end());
        if (own != lessons.end() && !Place->sprite) unread = *own;
    }
    if (!DisplayImage) return;
    const auto own = [&]() -> engine::Sprite* {
        if (level.isBonusLevel && (level.mode == GameMode::Night || level.mode == GameMode::Campus)) return BonusSprite;
        if (level.mode == GameMode::Challenge) return nullptr;
        const auto& ofMode = level.mode == GameMode::Night ? nightSprite : extremeSprite;
        const bool hasOwn = level.mode != GameMode::Campus && ofMode;
        return hasOwn ? ofMode.Get() : level.GetSprite(GameItem::LocalisableType::SelectionMenu);
    };
    if (engine::Sprite* sprite = own()) DisplayImage->sprite = sprite;
}

// The list has a hundred and sixty of them: those that only glide past are left alone.
void YVBLevelButton::OnFrame()
{
    constexpr float Stays = 0.08f; // seconds
    const Box* box = unread.empty() ? nullptr : Get<Box>();
    if (!box) return;
    const Rect area = box->Area();
    const float left = box->ToScreen({area.x, area.y}).x, right = box->ToScreen({area.x + area.width, area.y}).x;
    seen = right > 0 && left < static_cast<float>(screen::Width()) ? seen + time::RealDelta() : 0;
    if (seen > Stays) Place->sprite = resources::Load<engine::Sprite>(std::exchange(unread, {}));
}

void YVBLevelButton::ClickUnlocked()
{
    const auto& level = *GetGameItem<Level>();
    const int before = level.Number - FirstLevelOf(chapterMode); // levels of its chapter
    if (!LevelDataManager::MayPlay(before + 1, chapterMode)) return;
    gameMode = level.mode;
    group = level.group;
    if (chapterMode == ChapterMode::FreeDrive)
        ChooseFreeDrive(static_cast<FreeDriveModes>(before));
    else
        levelFromSource = "level_select";
    if (before == 0) TellFirstTap(level.mode);

    CountPlay(ChapterPlayed());
    if (const auto* lesson = dynamic_cast<const CampusLevel*>(&level); lesson && gameMode == GameMode::Campus)
        CountPlay(text::ToLower(EnumName(lesson->Difficulty)));
    SelectItem();
    LevelDataManager::Instance()->RestartLevel();
}
