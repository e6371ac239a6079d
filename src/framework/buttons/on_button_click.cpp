#include "framework/buttons/on_button_click.h"

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/ui/button.h"

namespace framework
{

SCENE_FIELDS(OnButtonClick)

void OnButtonClick::OnStart()
{
    if (auto* button = Get<Button>())
        button->clicked.Add(this, &OnButtonClick::OnClick);
    else
        log::Error("{}: {} needs a button beside it", Owner().Path(), Class().name);
}

}
