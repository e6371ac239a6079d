#include "framework/components/tap_sound.h"

#include "engine/ui/control.h"
#include "framework/game/game_manager.h"

namespace framework
{

SCENE_FIELDS(TapSound, clip)
SCENE_NEEDS(TapSound, clip)

void TapSound::OnPointerClick(const Pointer&)
{
    const auto* control = Get<Control>();
    GameManager* game = GameManager::Instance();
    if (game && (!control || control->IsInteractable())) game->PlayEffect(clip);
}

}
