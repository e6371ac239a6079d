#include "core/player_name.h"

#include "engine/core/text.h"
#include "framework/game/game_manager.h"
#include "framework/items/player.h"

SCENE_FIELDS(ShowPlayerName, withoutName)

std::string NameOfPlayer()
{
    auto* player = framework::SelectedOf<Player>();
    const auto* name = player ? player->Variables.GetString("PlayerName") : nullptr;
    return name ? text::Replace(name->Value, "<", "‹") : ""; // it is plain text, without tags
}

void ShowPlayerName::OnCreate()
{
    playerRenamed.Add(this, &ShowPlayerName::Show);
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &ShowPlayerName::Show);
}

void ShowPlayerName::Show()
{
    const std::string name = NameOfPlayer();
    Get<Text>()->SetText(name.empty() ? withoutName.GetValue() : name);
}
