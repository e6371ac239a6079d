#include "levels/campus_difficulty_button.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/core/text.h"
#include "framework/game/game_manager.h"
#include "levels/level_data_manager.h"
#include "levels/show.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(CampusDifficultyButton, Adifficulty, SceneToLoad, DifficultyLabel, starsCollected, LockText, ProgressFill,
             Lock, Glow, LocalLocktext)

using namespace KRVGameConstants;

namespace
{

constexpr int StarsOfALevel = 3;

std::string NameOf(CAMPUSDIFFICULTY difficulty)
{
    return GlobalLocalisation::GetTextOrKey("Difficulty" + std::to_string(static_cast<int>(difficulty)));
}

// The career also goes on after losses. What its newest lesson has opened, the next win tells and notes.
bool IsOpen(CAMPUSDIFFICULTY difficulty)
{
    return IsDifficultyUnlocked(difficulty) || levels::LessonsBefore(difficulty) == 0;
}

IntVariable* ChosenDifficulty()
{
    const auto game = GameManager::Instance();
    return game ? game->Variables.GetInt("CampusDifficulty") : nullptr;
}

}

void CampusDifficultyButton::OnCreate()
{
    IsDifficultyUnlocked(CAMPUSDIFFICULTY::NOVICE) = true;
    const IntVariable* chosen = ChosenDifficulty();
    Show(Glow, chosen && chosen->Value == static_cast<int>(Adifficulty));
}

void CampusDifficultyButton::OnStart()
{
    OnButtonClick::OnStart();
    const auto levels = LevelDataManager::Instance();
    const int stars = levels->GetTotalStarsWonForDifficulty(Adifficulty);
    const int all = levels->GetTotalLevelsForDifficulty(Adifficulty) * StarsOfALevel;
    const bool isUnlocked = IsOpen(Adifficulty);

    if (ProgressFill) ProgressFill->fillAmount = all > 0 ? static_cast<float>(stars) / all : 0;
    if (starsCollected)
    {
        starsCollected->SetText(fmt::format("{}/{}", stars, all));
        starsCollected->Owner().SetActive(isUnlocked);
    }
    Show(Lock, !isUnlocked);
    SetLocalisedTexts();
    GameManager::SafeAddListener<LocalisationChangedMessage>(
        this, &CampusDifficultyButton::SetLocalisedTexts); // the settings open above the menu
}

void CampusDifficultyButton::SetLocalisedTexts()
{
    if (DifficultyLabel) DifficultyLabel->SetText(NameOf(Adifficulty));
    if (IsOpen(Adifficulty) || !LockText) return;
    const auto before = static_cast<CAMPUSDIFFICULTY>(static_cast<int>(Adifficulty) - 1);
    const int last = LevelDataManager::Instance()->GetLastLevelNumberForDifficulty(before);
    LockText->SetText(LocalLocktext.FormatValue({NameOf(before), last}));
}

void CampusDifficultyButton::OnClick()
{
    if (!IsOpen(Adifficulty)) return;
    const std::string counter = text::ToLower(EnumName(Adifficulty)) + "_tap";
    Stored<int> taps{counter, 0};
    taps = taps + 1;
    KRVFirebaseHelper::UserProperty(counter, std::to_string(taps));
    if (IntVariable* chosen = ChosenDifficulty())
    {
        chosen->Value = static_cast<int>(Adifficulty);
        GameManager::Instance()->Variables.UpdatePreferences();
        preferences::Save();
    }
    scenes::Load(SceneToLoad);
}
