#include "platform/desktop/settings_files.h"

#include "engine/core/field_types.h"
#include "engine/core/runtime.h"
#include "engine/net/http.h"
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
void TellWhetherConnectionIsNeeded()
{
    const ServiceSettings& s = Settings();
    const bool hasRemoteValues = s.remoteValues.find("://") != std::string::npos; // else a file
    net::needsConnection =
        hasRemoteValues || !(s.website + s.gameInit + s.feedback + s.worldClock + s.content + s.storePage).empty();
}
BEFORE_FIRST_SCENE(TellWhetherConnectionIsNeeded)
}

SettingsFiles::SettingsFiles()
{
    for (const auto& folder : {resources::AssetFolder() / "settings", files::DataFolder()})
    {
        const auto file = folder / "services.json";
        const auto text = files::Read(file);
        if (!text) continue;
        FieldReader reader(file.string());
        const auto json = Json::parse(*text, nullptr, false, true);
        if (json.is_discarded())
            reader.Problem("is no JSON");
        else
            reader.Read(json, static_cast<ServiceSettings&>(*this));
    }
}

}
