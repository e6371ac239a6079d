#include "core/player_name.h"

#include "framework/game/game_manager.h"
#include "framework/items/player.h"

SCENE_FIELDS(ShowPlayerName, withoutName)

std::string NameOfPlayer()
{
    auto* player = framework::SelectedOf<Player>();
    const auto* name = player ? player->Variables.GetString("PlayerName") : nullptr;
    return name ? name->Value : "";
}

void ShowPlayerName::OnCreate()
{
    playerRenamed.Add(this, &ShowPlayerName::Show);
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &ShowPlayerName::Show);
}

void ShowPlayerName::Show()
{
    const std::string name = NameOfPlayer();
    auto& shown = *Get<Text>();
    shown.richText = name.empty(); // a name has no tags: whoever calls himself "<b>" reads that
    shown.SetText(name.empty() ? withoutName.GetValue() : name);
}
