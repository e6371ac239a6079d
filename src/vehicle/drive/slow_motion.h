#pragma once

#include "engine/core/time.h"
#include "framework/dialogs/dialog_manager.h"

// The driver brakes or steers: a hazard has slowed the game until then, or until he has answered its question.
inline void DriverReacts()
{
    if (framework::DialogManager::Count() == 0) engine::time::EndSlowMotion();
}
