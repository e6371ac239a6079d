// Marks the scene "Settings": where it is, the settings are open.
#pragma once

#include "engine/core/object.h"

class SettingsManager : public Component
{
    COMPONENT(SettingsManager)

public:
    static Ref<SettingsManager> Instance(); // none while they are closed

    Ref<Object> deleteAllButton; // for developers only

private:
    void OnStart() override;
};
