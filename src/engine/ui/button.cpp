#include "engine/ui/button.h"

namespace engine
{

SCENE_FIELDS(Button, clicked)
SCENE_OPERATIONS(Button, Click)

void Button::Click()
{
    if (IsRunning() && IsInteractable()) clicked();
}

}
