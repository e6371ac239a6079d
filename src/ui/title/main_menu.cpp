#include "ui/title/main_menu.h"

SCENE_FIELDS(MainMenu)
