#include "play/results/level_progression_panel.h"

#include "core/state/city_level.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/global_localisation.h"
#include "levels/level_data_manager.h"

using namespace KRVGameConstants;

SCENE_FIELDS(LevelProgrssionPanel, CampusChapterPanel, FreeGiftPanel, otherwise, nextMessage, lastMessage,
             CampusChapterTitle, CampusChapterLevelText, opened, openedWay, ChapterLevelImages, ClaimButton,
             CollectedText)
SCENE_NEEDS(LevelProgrssionPanel, CampusChapterPanel, FreeGiftPanel, otherwise, CampusChapterTitle,
            CampusChapterLevelText, ClaimButton, CollectedText)
SCENE_OPERATIONS(LevelProgrssionPanel, GoToOpened)

namespace
{

// None where only a difficulty has opened.
std::optional<ChapterMode> OpenedChapter()
{
    for (const ChapterMode chapter : {ChapterMode::FreeDrive, ChapterMode::Challenge})
        if (std::ranges::count(driveResult.opened, fmt::format("W{}.Name", static_cast<int>(chapter) + 1)) > 0)
            return chapter;
    return {};
}

Stored<bool> isLevelEndFreeGiftShown{"isLevelEndFreeGiftShown", false};

struct Remaining
{
    int lessons = 0; // before the next difficulty opens; 0: that is far, or open, or there is none
    CAMPUSDIFFICULTY next = CAMPUSDIFFICULTY::NOVICE;
};
Remaining RemainingLessons()
{
    const auto* level = dynamic_cast<const CampusLevel*>(SelectedOf<Level>());
    if (gameMode != GameMode::Campus || !level || level->Difficulty == CAMPUSDIFFICULTY::EXPERT) return {};
    const auto next = static_cast<CAMPUSDIFFICULTY>(static_cast<int>(level->Difficulty) + 1);
    const int left = levels::LessonsBefore(next);
    return {IsDifficultyUnlocked(next) || left > RemainingLevelsToShow ? 0 : left, next};
}

}

void LevelProgrssionPanel::OnStart()
{
    const Remaining remaining = RemainingLessons();
    const bool leadsOn = levels::Next(), isLesson = chapterMode == ChapterMode::Career;
    const bool isLast = isLesson && !leadsOn;                  // which is said before any gift
    const bool isRace = chapterMode == ChapterMode::Challenge; // whose next one is told in the same place
    const bool isGift = remaining.lessons <= 0 && !isLast && !isRace && TakesTurn();
    if (ShowFreeGiftOnGameOver == 1) isLevelEndFreeGiftShown = isGift;
    FreeGiftPanel->SetActive(isGift);
    CampusChapterPanel->SetActive(remaining.lessons > 0);
    otherwise->SetActive(!isGift && remaining.lessons <= 0 && isLesson);
    if (nextMessage) nextMessage->SetActive(leadsOn);
    if (lastMessage) lastMessage->SetActive(!leadsOn);
    if (remaining.lessons > 0) ShowRemaining(remaining.lessons, remaining.next);
    ShowOpened();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &LevelProgrssionPanel::LanguageChanged);
}

void LevelProgrssionPanel::LanguageChanged()
{
    if (const Remaining remaining = RemainingLessons(); remaining.lessons > 0)
        ShowRemaining(remaining.lessons, remaining.next);
    ShowOpened();
}

void LevelProgrssionPanel::ShowOpened() const
{
    if (!opened || driveResult.opened.empty()) return;
    std::string names;
    for (const std::string& key : driveResult.opened)
        names += (names.empty() ? "" : " · ") + GlobalLocalisation::GetTextOrKey(key);
    const std::string text = GlobalLocalisation::FormatText("Result.Opened", {names});
    const bool hasWay = openedWay && OpenedChapter();
    opened->SetText(hasWay ? "" : text);
    if (openedWay) openedWay->SetActive(hasWay);
    if (hasWay) openedWay->Find("Label")->Get<Text>()->SetText(text);
}

void LevelProgrssionPanel::GoToOpened() const
{
    if (const auto chapter = OpenedChapter()) neighbours.OpenMenuTab(*chapter);
}

bool LevelProgrssionPanel::TakesTurn() const
{
    return ShowFreeGiftOnGameOver == 1 && !isLevelEndFreeGiftShown && IS_FREE_REWARD_AVAILABLE();
}

void LevelProgrssionPanel::ShowRemaining(int lessons, CAMPUSDIFFICULTY next) const
{
    const int number = static_cast<int>(next);
    const std::string name = GlobalLocalisation::GetTextOrKey(fmt::format("Difficulty{}", number));
    CampusChapterTitle->SetText(
        GlobalLocalisation::FormatText("Result.Driver", {text::ToUpper(name, GlobalLocalisation::LanguageCode())}));
    CampusChapterLevelText->SetText(
        GlobalLocalisation::FormatText(lessons == 1 ? "Result.LastLesson" : "Result.LastLessons", {lessons, name}));
    for (size_t i = 0; i < ChapterLevelImages.size(); ++i)
        ChapterLevelImages[i]->SetActive(static_cast<int>(i) + 1 == number);
}

// It is taken on a screen that lies over this one.
void LevelProgrssionPanel::OnFrame()
{
    if (!FreeGiftPanel->IsActive()) return;
    ClaimButton->SetActive(IS_FREE_REWARD_AVAILABLE());
    CollectedText->SetActive(!IS_FREE_REWARD_AVAILABLE());
}
