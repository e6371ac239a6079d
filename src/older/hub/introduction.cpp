#include "older/hub/introduction.h"

#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "older/hub/older_menu.h"

SCENE_FIELDS(Introduction)
SCENE_OPERATIONS(Introduction, Leave)
SCENE_FIELDS(Chapters)
SCENE_OPERATIONS(Chapters, Parking, Racing, TimeTrial, Settings)

void Introduction::OnStart() { CallLater("Leave", 2); }
void Introduction::Leave() { scenes::Load("Chapters"); }

void Chapters::Open(const char* scene)
{
    OlderMenu::ShowLoading();
    scenes::Load(scene);
}
