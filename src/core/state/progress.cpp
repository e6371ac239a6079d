#include "core/state/progress.h"

#include "core/state/city_level.h"
#include "core/state/neighbours.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "framework/items/player.h"
#include "framework/items/world.h"
#include "framework/localisation/global_localisation.h"

SCENE_FIELDS(CityLevel, mapParts)
SCENE_FIELDS(CampusLevel, Difficulty, VehicleName, isExam)

namespace KRVGameConstants
{

namespace
{

constexpr std::array Titles{SkillLevel::ROOKIE, SkillLevel::TALENTED, SkillLevel::SKILLED, SkillLevel::SENIOR,
                            SkillLevel::EXPERIENCED};
constexpr int ExperienceOfAchievement = 20;

size_t CurrentTitle()
{
    size_t title = 0;
    while (title + 1 < Titles.size() && static_cast<int>(Titles[title + 1]) < totalXPCount) ++title;
    return title;
}

std::string NameOfTitle(size_t title)
{
    return GlobalLocalisation::GetText("XPSkill" + std::to_string(title)).value_or("");
}

}

bool IsNewcomer() { return isNewUser || totalStarCount == 0; }

GameMode previousGameMode() { return isCurrentLevelTypeBonus ? GameMode::Bonus : gameMode.Get(); }

bool isNightScene()
{
    return gameMode == GameMode::Night || (drive::IsFree() && freeDriveMode == FreeDriveModes::Night);
}

std::string Main_Menu()
{
    if (!OlderHub.empty()) return OlderHub;
    const bool night = previousGameMode() == GameMode::Night || freeDriveMode == FreeDriveModes::Night;
    return night ? SceneName::MAIN_MENU_NIGHT : SceneName::MAIN_MENU_DAY;
}

std::string ChapterPlayed()
{
    switch (chapterMode)
    {
    case ChapterMode::FreeDrive: return freeDriveMode == FreeDriveModes::Night ? "freedrive_night" : "freedrive_day";
    case ChapterMode::Challenge: return "challenge";
    default: return "career";
    }
}

std::vector<std::string> CityPartsToLoad()
{
    std::vector<std::string> parts{"Roadsign_City_Common"};
    const auto* level = dynamic_cast<CityLevel*>(SelectedOf<Level>());
    if (level && !level->mapParts.empty() && level->IsRace() == drive::IsRace()) parts = level->mapParts;
    parts.insert(parts.begin() + 1, LevelSceneToLoad);
    return parts;
}

std::string CommonCitySceneToLoad() { return CityPartsToLoad().front(); }

Stored<bool> IsChapterUnlocked(ChapterMode chapter)
{
    return {KeyOf(KEY_ISCHAPTERUNLOCKED, chapter), [chapter] {
                const auto* worlds = ManagerOf<World>();
                const World* world = worlds ? worlds->GetItem(static_cast<int>(chapter) + 1) : nullptr;
                return world && world->StartUnlocked;
            }};
}

MinMax LevelNumbers(ChapterMode chapter)
{
    const auto game = GameManager::Instance();
    const size_t index = static_cast<size_t>(chapter);
    return game && index < game->WorldLevelNumbers.size() ? game->WorldLevelNumbers[index] : MinMax{1, 0};
}

int CurrentLevelNumber()
{
    const Level* level = SelectedOf<Level>();
    const World* world = SelectedOf<World>();
    if (!level) return 0;
    return world ? level->Number - LevelNumbers(static_cast<ChapterMode>(world->Number - 1)).Min + 1 : level->Number;
}

bool IsInFirstLessons(int count)
{
    const int number = CurrentLevelNumber();
    return gameMode == GameMode::Campus && number >= 1 && number <= count;
}

std::string GetCurrentChapterName()
{
    const World* world = SelectedOf<World>();
    return std::to_string(world ? world->Number : 1);
}

void SetTotalXPCount(int level)
{
    if (Player* player = SelectedOf<Player>())
    {
        if (Counter* counter = player->GetCounter("XPLevel")) counter->Set(level);
        player->UpdatePreferences();
        if (auto* title = player->Variables.GetString("SkillLevel")) title->Value = skillLevel();
    }
    if (level >= ExperienceOfAchievement) neighbours.UnlockAchievement(ACH_Experience_gained);
    Stored<int>{totalXPCount.Key(), 0} = level;
}

std::string skillLevel() { return NameOfTitle(CurrentTitle()); }

std::string NextSkillLevel()
{
    const size_t next = CurrentTitle() + 1;
    if (next == Titles.size()) return "";
    const int rank = static_cast<int>(Titles[next]) + 1;
    return GlobalLocalisation::FormatText("Experience.NextTitle", {NameOfTitle(next), rank});
}

void HandleAchievementUnlockingForDifficulty()
{
    constexpr std::array Achievements{ACH_Novice, ACH_Skilled, ACH_Seasoned, ACH_Proficient, ACH_Advanced, ACH_Expert};
    for (size_t i = 0; i < Achievements.size(); ++i)
        if (auto [won, all] = neighbours.LevelsOfDifficulty(static_cast<CAMPUSDIFFICULTY>(i)); all > 0 && won == all)
            neighbours.UnlockAchievement(Achievements[i]);
}

}
