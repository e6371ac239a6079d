#include "platform/desktop/settings_files.h"

#include "engine/core/field_types.h"
#include "engine/net/http.h"
#include "engine/net/untrusted_json.h"
#include "engine/storage/files.h"
#include <nlohmann/json.hpp>

namespace platform
{

SCENE_FIELDS(AdSettings, appKey, interstitials, rewardedVideos, banners)
SCENE_FIELDS(AttributionSettings, appToken, developerKey, events)
SCENE_FIELDS(Achievement, name, text)
SCENE_FIELDS(ServiceSettings, ads, attribution, achievements, remoteValues, website, gameInit, feedback, worldClock,
             content, storePage)

namespace
{
bool NamesAnAddress()
{
    const ServiceSettings& s = Settings();
    return s.remoteValues.find("://") != std::string::npos || // else it is a file
           !(s.website + s.gameInit + s.feedback + s.worldClock + s.content + s.storePage).empty();
}
[[maybe_unused]] const bool isAsked = (net::needsConnection = &NamesAnAddress, true);
}

SettingsFiles::SettingsFiles()
{
    for (const auto& folder : {resources::AssetFolder() / "settings", files::DataFolder()})
    {
        const auto file = folder / "services.json";
        const auto text = files::Read(file);
        if (!text) continue;
        FieldReader reader(file.string());
        const auto json = net::ParseUntrustedJson(*text);
        if (!json)
            reader.Problem("is no JSON");
        else
            reader.Read(*json, static_cast<ServiceSettings&>(*this));
    }
}

}
