#include "ui/settings/player_name.h"

#include "core/player_name.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "framework/game/game_manager.h"
#include "framework/items/player.h"

SCENE_FIELDS(SetPlayername, playerName, DisplayName, starsCount, SaveButton)
SCENE_NEEDS(SetPlayername, playerName)
SCENE_OPERATIONS(SetPlayername, PlayernameChanged, Save, CheckifValid)

namespace
{
bool IsValidName(const std::string& name) { return !name.empty() && name.front() != ' '; }

StringVariable* StoredName()
{
    auto* player = SelectedOf<Player>();
    return player ? player->Variables.GetString("PlayerName") : nullptr;
}
}

void SetPlayername::OnEnable()
{
    Show();
    if (starsCount)
        starsCount->SetText(std::max<int>(KRVGameConstants::PreviousStarCount_old, KRVGameConstants::CollectedStars));
}

void SetPlayername::Show()
{
    const StringVariable* name = StoredName();
    if (!name) return;
    playerName->SetSilently(name->Value);
    if (DisplayName) DisplayName->SetText(name->Value);
    CheckifValid(name->Value);
}

void SetPlayername::PlayernameChanged(const std::string& name)
{
    if (StringVariable* stored = StoredName(); stored && IsValidName(name))
    {
        stored->Value = name;
        SelectedOf<Player>()->UpdatePreferences();
        playerRenamed();
    }
    Show(); // also puts back what can't be saved
}

void SetPlayername::Save() { PlayernameChanged(playerName->text); }

void SetPlayername::CheckifValid(const std::string& name)
{
    if (SaveButton) SaveButton->SetInteractable(IsValidName(name));
}
