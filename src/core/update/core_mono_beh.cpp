#include "core/update/core_mono_beh.h"

#include "core/update/core_update_manager.h"

void CoreMonoBeh::OnCreate()
{
    CoreInitSetup();
    CoreUpdateManager::ScheduleBehaviourRegister(*this);
    CoreAwake();
}

void CoreMonoBeh::OnEnable()
{
    SetEligible(true);
    CoreOnEnable();
}

void CoreMonoBeh::OnDisable()
{
    SetEligible(false);
    CoreOnDisable();
}

void CoreMonoBeh::SetEligible(bool eligible)
{
    for (LoopUpdateSettings* settings : {&UM_SETTINGS_UPDATE, &UM_SETTINGS_GAMEPLAYUPDATE, &UM_SETTINGS_FIXEDUPDATE})
        if (settings->isInited && settings->AutoManageEnableDisableEvents) settings->eligibleForUpdate = eligible;
}
