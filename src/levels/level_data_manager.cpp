#include "levels/level_data_manager.h"

#include "core/boot/loading_multiple_scenes.h"
#include "core/open_screens.h"
#include "core/state/city_level.h"
#include "core/state/device.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/core/scene_requests.h"
#include "engine/core/text.h"
#include "engine/net/http.h"
#include "framework/game/game_manager.h"
#include "framework/items/player.h"
#include "services/ad_helper.h"
#include "services/firebase_helper.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(LevelDataManager, LevelScene)

using namespace KRVGameConstants;

namespace
{

constexpr const char* Matchmaking = "MatchMaking"; // races look for an opponent first

std::vector<Level*> LevelsOf(ChapterMode chapter)
{
    std::vector<Level*> levels;
    if (const World* world = WorldOf(chapter); world && world->Levels)
        for (const auto& level : world->Levels->Items) levels.push_back(level.get());
    return levels;
}

std::vector<Level*> LevelsOf(CAMPUSDIFFICULTY difficulty)
{
    std::vector<Level*> levels = LevelsOf(ChapterMode::Career);
    std::erase_if(levels, [&](const Level* level) {
        const auto* lesson = dynamic_cast<const CampusLevel*>(level);
        return !lesson || lesson->Difficulty != difficulty || lesson->mode == GameMode::Challenge;
    });
    return levels;
}

void Keep(GameItem& item)
{
    item.UpdatePreferences();
    preferences::Save();
}

void LoadCity() { LoadingMultipleScenes::LoadScenes(CityPartsToLoad()); }

bool IsPassed(const Level* lesson) { return lesson->StarsWonCount() > 0; }

// The first lesson that the player was led past after losses, where he has passed all else of these.
Level* LeftOut(std::vector<Level*> lessons, const Level* driven)
{
    std::erase_if(lessons, [driven](const Level* lesson) { return lesson == driven || IsPassed(lesson); });
    const bool isAllElsePassed = !lessons.empty() && lessons.back()->Number < levels::LastUnlocked(ChapterMode::Career);
    return isAllElsePassed ? lessons.front() : nullptr;
}

bool IsPerfect(const Level* lesson) { return lesson->IsStarWon(3); }

// The next one that lacks stars, round and round; none before all are passed.
Level* NextForStars(const Level* driven)
{
    std::vector<Level*> lessons = LevelsOf(ChapterMode::Career);
    if (!std::ranges::all_of(lessons, IsPassed)) return nullptr;
    std::erase_if(lessons, [driven](const Level* lesson) { return lesson == driven || IsPerfect(lesson); });
    const auto next =
        std::ranges::find_if(lessons, [driven](const Level* lesson) { return lesson->Number > driven->Number; });
    if (next != lessons.end()) return *next;
    return lessons.empty() ? nullptr : lessons.front();
}

// Its unlocked state follows as soon as the player gets that far again.
void Lock(Level& level)
{
    level.StartUnlocked = level.IsUnlocked = level.IsUnlockedAnimationShown = false;
    level.SetStarsWon(0);
}

// What the rooms below ask, also where there is no such manager.
template <auto Answer, class... Args>
auto Ask(Args... args)
{
    const auto levels = LevelDataManager::Instance();
    using Result = decltype((levels.Get()->*Answer)(args...));
    return levels ? (levels.Get()->*Answer)(args...) : Result();
}
ANSWERS(LevelsOfDifficulty, (&Ask<&LevelDataManager::GetLevelsOfDifficulty, CAMPUSDIFFICULTY>))

void SaveEverything()
{
    if (Player* player = SelectedOf<Player>()) player->UpdatePreferences();
    preferences::Save();
}

}

// A road that was opened by itself, and not as a level, begins again as it is.
bool levels::Restart()
{
    const bool isOpenedByItself = LevelController::Instance() && !scenes::IsLoaded(LevelSceneToLoad);
    const auto levels = LevelDataManager::Instance();
    if (levels && !isOpenedByItself) return levels->RestartLevel();
    scenes::Load(scenes::Active()->name);
    return true;
}
void levels::ReadAhead() { Ask<&LevelDataManager::ReadAhead>(); }
void levels::LoadNext() { Ask<&LevelDataManager::LoadNextLevel>(); }
bool levels::IsExam()
{
    const auto* lesson =
        chapterMode == ChapterMode::Career ? dynamic_cast<const CampusLevel*>(SelectedOf<Level>()) : nullptr;
    return lesson && lesson->isExam;
}

bool levels::IsNextUnlocked() { return Ask<&LevelDataManager::IsNextLevelUnlocked>(); }
void levels::Load(int number, ChapterMode chapter) { Ask<&LevelDataManager::LoadLevel>(number, chapter); }

// After the one that was played last in this chapter, whatever a screen has selected meanwhile.
Level* levels::Next()
{
    const World* world = WorldOf(chapterMode);
    const Level* driven = world && world->Levels ? world->Levels->Selected() : nullptr;
    Level* next = driven ? world->Levels->GetNextItem() : nullptr;
    const auto* lesson = dynamic_cast<const CampusLevel*>(driven);
    if (!lesson || chapterMode != ChapterMode::Career) return next;

    const bool isWon = driveResult.Level_win_lose;
    const bool cameBack = isWon ? driveResult.isFirstWin : !IsPassed(lesson); // to one that he had left out
    if (isWon)
    {
        if (Level* leftOut = LeftOut(LevelsOf(lesson->Difficulty), lesson)) return leftOut;
        if (Level* forStars = cameBack ? nullptr : NextForStars(lesson)) return forStars;
    }
    if (next && !(cameBack && IsPassed(next))) return next;
    Level* newest = LevelOf(chapterMode, LastUnlocked(chapterMode));
    return newest && newest != lesson && !IsPassed(newest) ? newest : LeftOut(LevelsOf(chapterMode), lesson);
}

Level* levels::Offered()
{
    Level* newest = LevelOf(ChapterMode::Career, LastUnlocked(ChapterMode::Career));
    if (!newest || !IsPassed(newest)) return newest;
    const std::vector<Level*> lessons = LevelsOf(ChapterMode::Career);
    for (const auto isDone : {IsPassed, IsPerfect})
        if (const auto found = std::ranges::find_if_not(lessons, isDone); found != lessons.end()) return *found;
    return random::Pick(lessons);
}

bool levels::HasAllStars() { return std::ranges::all_of(LevelsOf(ChapterMode::Career), IsPerfect); }

int levels::LastUnlocked(ChapterMode chapter) { return Ask<&LevelDataManager::GetLastUnlockedLevel>(chapter); }

int levels::LessonsBefore(CAMPUSDIFFICULTY difficulty)
{
    const int first = Ask<&LevelDataManager::GetFirstLevelNumberForDifficulty>(difficulty);
    return first > 0 ? std::max(first - LastUnlocked(ChapterMode::Career), 0) : std::numeric_limits<int>::max();
}

const Level* levels::LastOf(GameMode mode)
{
    const Level* last = nullptr;
    if (const World* career = WorldOf(ChapterMode::Career))
        for (const auto& lesson : career->Levels->Items)
            if (lesson->mode == mode) last = lesson.get();
    return last;
}

void levels::CheckForChapterUnlock() { Ask<&LevelDataManager::CheckForChapterUnlockByLevel>(); }

World* WorldOf(ChapterMode chapter)
{
    const auto* worlds = ManagerOf<World>();
    return worlds ? worlds->GetItem(static_cast<int>(chapter) + 1) : nullptr;
}

int FirstLevelOf(ChapterMode chapter) { return LevelNumbers(chapter).Min; }

void CountPlay(const std::string& what)
{
    Stored<int> plays{what + "_played", 0};
    plays = plays + 1;
    KRVFirebaseHelper::UserProperty(plays.Key(), std::to_string(plays));
}

ChapterMode ChapterOf(const Level& level)
{
    for (const ChapterMode chapter : {ChapterMode::FreeDrive, ChapterMode::Challenge})
        if (level.Number >= LevelNumbers(chapter).Min && level.Number <= LevelNumbers(chapter).Max) return chapter;
    return ChapterMode::Career;
}

Level* LevelOf(ChapterMode chapter, int levelNoRelative)
{
    const World* world = WorldOf(chapter);
    return world && world->Levels ? world->Levels->GetItem(levelNoRelative + FirstLevelOf(chapter) - 1) : nullptr;
}

Level* SelectLevel(ChapterMode chapter, int levelNoRelative)
{
    World* world = WorldOf(chapter);
    if (!world) return nullptr;
    const auto game = GameManager::Instance();
    game->SelectWorld(world->Number);
    game->Levels->SetSelected(levelNoRelative + FirstLevelOf(chapter) - 1);
    Keep(*world);
    return game->Levels->Selected();
}

// ---- Starting levels

void LevelDataManager::GameSetup()
{
    SingletonPersistant::GameSetup();
    scenes::Loaded().Add(this, [](Scene&) {
        using enum GameScreen;
        const bool isResult = OpenScreens::Has(Interim) || OpenScreens::Has(GameOver);
        if (!isResult && !LoadingMultipleScenes::IsPending()) scenes::ForgetAhead();
    });
}

bool LevelDataManager::MayPlay(int levelNoRelative, ChapterMode chapter)
{
    if (chapter == ChapterMode::FreeDrive) return true;
    const bool isOnline = net::IsOnline();
    if (!isOnline && levelNoRelative > Grace_plays)
    {
        noInternetPopupShown = true;
        ShowNoInternetPopup();
        AnalyticsEvent("graceplay_popup").With("shown", "popup_shown").SendWithNext();
        return false;
    }
    if (isOnline && noInternetPopupShown)
    {
        noInternetPopupShown = false;
        AnalyticsEvent("graceplay_popup").With("internet", "internet_on").SendWithNext();
    }
    return true;
}

std::string LevelDataManager::SceneOf(const Level& level) const
{
    return text::Replace(LevelScene, "{0}", std::to_string(level.Number));
}

// Every way into a drive ends here. Chapter, world and mode are the level's own: whatever was open before has no say.
bool LevelDataManager::Play(const Level& level, bool hasOpponent)
{
    const ChapterMode chapter = ChapterOf(level);
    const int number = level.Number - FirstLevelOf(chapter) + 1;
    if (!MayPlay(number, chapter)) return false;
    levels::ownEnd.clear();
    chapterMode = chapter;
    if (level.mode != GameMode::Challenge) currentRaceModeData = {}; // of a cup that was lost
    if (level.mode != GameMode::Bonus) gameMode = level.mode;
    if (chapter == ChapterMode::FreeDrive) freeDriveMode = static_cast<FreeDriveModes>(number - 1);
    SelectLevel(chapter, number);
    LevelSceneToLoad = SceneOf(level);
    isCurrentLevelTypeBonus = level.isBonusLevel;
    isCurrentLevelTypeControls = level.Number == 1;
    ShowDifficultyOf(level);
    level.mode == GameMode::Challenge && !hasOpponent ? void(scenes::Load(Matchmaking)) : LoadCity();
    return true;
}

// The menu leads back to the player's level, also when that is the first of a new difficulty.
void LevelDataManager::ShowDifficultyOf(const Level& level)
{
    const auto* lesson = dynamic_cast<const CampusLevel*>(&level);
    IntVariable* difficulty = GameManager::Instance()->Variables.GetInt("CampusDifficulty");
    if (!lesson || !difficulty || chapterMode != ChapterMode::Career) return;
    difficulty->Value = static_cast<int>(lesson->Difficulty);
    GameManager::Instance()->Variables.UpdatePreferences();
}

void LevelDataManager::LoadLevel(int levelNoRelative, ChapterMode chapter)
{
    currentRaceModeData = {}; // the start of a race of one sets it afterwards
    const Level* level = LevelOf(chapter, levelNoRelative);
    level ? void(Play(*level)) : log::Warning("there is no level {} in {}", levelNoRelative, EnumName(chapter));
}

bool LevelDataManager::LoadCurrentSelectedLevel()
{
    const Level* level = SelectedOf<Level>();
    return level && Play(*level, true);
}

// Out of a drive, by the pause or a wreck: then it ends where it would have ended.
bool LevelDataManager::RestartLevel()
{
    const Level* level = SelectedOf<Level>();
    const std::string end = LevelController::Instance() ? levels::ownEnd : "";
    const bool plays = level && Play(*level);
    if (plays) levels::ownEnd = end;
    return plays;
}

void LevelDataManager::LoadNextLevel()
{
    const Level* next = levels::Next();
    if (!next) return;
    group = next->group;
    Play(*next);
}

void LevelDataManager::ReadAhead() const
{
    const Level* next = driveResult.Level_win_lose ? levels::Next() : SelectedOf<Level>();
    const auto* lesson = dynamic_cast<const CampusLevel*>(next);
    if (!lesson) return;
    std::vector<std::string> names = lesson->mapParts;
    if (names.empty()) names = {"Roadsign_City_Common"};
    names.push_back(SceneOf(*lesson));
    names.insert(names.end(), std::begin(PartsOfEveryLevel), std::end(PartsOfEveryLevel));
    scenes::ReadAhead(names);
}

// The career's, where the chapter has none yet: races are looked at before one is open.
void LevelDataManager::LoadNextLogicalLevel()
{
    const ChapterMode chapter = GetLastUnlockedLevel(chapterMode) > 0 ? chapterMode.Get() : ChapterMode::Career;
    const Level* lesson = chapter == ChapterMode::Career ? levels::Offered() : nullptr;
    LoadLevel(lesson ? lesson->Number : GetLastUnlockedLevelRelative(chapter), chapter);
}

// ---- How far the player is

int LevelDataManager::GetLastUnlockedLevel(ChapterMode mode) const
{
    int last = 0;
    for (const Level* level : LevelsOf(mode))
        if (level->IsUnlocked) last = level->Number;
    return last;
}

int LevelDataManager::GetLastUnlockedLevelRelative(ChapterMode mode) const
{
    return GetLastUnlockedLevel(mode) - FirstLevelOf(mode) + 1;
}

int LevelDataManager::GetTotalLevelsForDifficulty(CAMPUSDIFFICULTY difficulty) const
{
    return LevelsOf(difficulty).size();
}

int LevelDataManager::GetTotalStarsWonForDifficulty(CAMPUSDIFFICULTY difficulty) const
{
    int stars = 0;
    for (const Level* level : LevelsOf(difficulty)) stars += level->StarsWonCount();
    return stars;
}

int LevelDataManager::GetTotalLevelsWonForDifficulty(CAMPUSDIFFICULTY difficulty) const
{
    return std::ranges::count_if(LevelsOf(difficulty), [](const Level* level) { return level->StarsWonCount() > 0; });
}

int LevelDataManager::GetFirstLevelNumberForDifficulty(CAMPUSDIFFICULTY difficulty) const
{
    const auto levels = LevelsOf(difficulty);
    return levels.empty() ? 0 : levels.front()->Number;
}

int LevelDataManager::GetLastLevelNumberForDifficulty(CAMPUSDIFFICULTY difficulty) const
{
    const auto levels = LevelsOf(difficulty);
    return levels.empty() ? 0 : levels.back()->Number;
}

bool LevelDataManager::IsNextLevelUnlocked() const
{
    const Level* next = levels::Next();
    return next && next->IsUnlocked;
}

void LevelDataManager::CheckForChapterUnlockByLevel()
{
    const auto* worlds = ManagerOf<World>();
    if (!worlds) return;
    for (const auto& world : worlds->Items)
    {
        const auto* chapter = dynamic_cast<const YVBChapter*>(world.get());
        if (!chapter || chapter->IsUnlocked) continue;
        // The newest level is one above the last that was won.
        const bool isWon = chapter->LevelNumberToUnlock() < GetLastUnlockedLevelRelative(chapter->ChapterToPlay);
        const int experience = chapter->ExperienceToUnlock();
        if (!isWon && (experience <= 0 || totalXPCount < experience)) continue;
        world->IsUnlocked = true;
        world->UpdatePreferences();
        const auto mode = static_cast<ChapterMode>(world->Number - 1);
        if (mode != ChapterMode::Career) KRVFirebaseHelper::UserProperty("unlock_" + std::string(EnumName(mode)), "1");
        IsChapterUnlocked(mode) = true;
        drive::Opened(fmt::format("W{}.Name", world->Number));
        if (!isWon) openedByExperience(mode, experience);
    }
}

// ---- For saves of older versions

void LevelDataManager::LockAllLevels()
{
    for (const ChapterMode chapter : {ChapterMode::Career, ChapterMode::FreeDrive, ChapterMode::Challenge})
        for (Level* level : LevelsOf(chapter))
        {
            const int number = level->Number - FirstLevelOf(chapter) + 1;
            Lock(*level);
            // The first lesson, and the free drives by day and by night.
            if ((chapter == ChapterMode::Career && number == 1) || (chapter == ChapterMode::FreeDrive && number <= 2))
                level->StartUnlocked = level->IsUnlocked = true;
            level->UpdatePreferences();
        }
    SaveEverything();
}

void LevelDataManager::CalculateLevelProgress()
{
    const int races = TotalMultiplayers_in_UnlockedLevels;
    if (races < 1) return;
    const auto levels = LevelsOf(ChapterMode::Career);
    const int newest = GetLastUnlockedLevelRelative(ChapterMode::Career) - 1; // its place in the list
    for (int i = 1; i <= newest && i + 1 < std::ssize(levels); ++i)           // a race gave no stars
        if (levels[i]->IsUnlocked && levels[i]->StarsWon() == 0) levels[i]->SetStarsWon(levels[i + 1]->StarsWon());
    const int frontier = std::max(newest - races, 0);
    for (int i = newest; i >= frontier; --i)
    {
        Lock(*levels[i]);
        levels[i]->IsUnlocked = i == frontier;
        levels[i]->UpdatePreferences();
    }
    SaveEverything();
    racesLeftCareer(GetLastUnlockedLevel(ChapterMode::Career));
}
