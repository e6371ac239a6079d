// What the level selects and a level end have in common.
#pragma once

#include "engine/ui/image.h"
#include "older/hub/older_menu.h"

class LevelMenu : public OlderMenu
{
    COMPONENT(LevelMenu)

public:
    Ref<Text> gracePlayMsg;    // why a level needs the internet
    Ref<Image> CarOnGarageBtn; // one of the garage's first cars

protected:
    void OnStart() override; // a class that overrides it calls it too
};
