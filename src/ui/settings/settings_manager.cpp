#include "ui/settings/settings_manager.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(SettingsManager, deleteAllButton)

Ref<SettingsManager> SettingsManager::Instance()
{
    static Ref<SettingsManager> found;
    if (!found) found = FindComponent<SettingsManager>();
    return found;
}

void SettingsManager::OnStart()
{
    if (deleteAllButton) deleteAllButton->SetActive(false);
}
