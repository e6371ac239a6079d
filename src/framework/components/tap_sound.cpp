#include "framework/components/tap_sound.h"

#include "engine/ui/control.h"
#include "framework/game/game_manager.h"

namespace framework
{

SCENE_FIELDS(TapSound, clip)
SCENE_NEEDS(TapSound, clip)

void TapSound::OnPointerClick(const engine::Pointer&)
{
    const auto* control = Get<engine::Control>();
    GameManager* game = GameManager::Instance();
    if (game && (!control || control->IsInteractable())) game->PlayEffect(clip);
}

}
