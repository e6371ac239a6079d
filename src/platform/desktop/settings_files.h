// assets/settings/services.json, and over it the services.json in the data folder.
#pragma once

#include "platform/settings.h"

namespace platform
{

struct SettingsFiles : ServiceSettings
{
    SettingsFiles();
};

}
