#include "platform/services.h"

#include "engine/core/runtime.h"
#include "platform/desktop/desktop_device.h"
#include "platform/desktop/drawn_dialogs.h"
#include "platform/desktop/folder_asset_packs.h"
#include "platform/desktop/frame_telemetry.h"
#include "platform/desktop/house_ads.h"
#include "platform/desktop/kept_remote_values.h"
#include "platform/desktop/local_analytics.h"
#include "platform/desktop/local_attribution.h"
#include "platform/desktop/local_consent.h"
#include "platform/desktop/local_game_services.h"
#include "platform/desktop/settings_files.h"

#include <memory>
#include <typeindex>
#include <unordered_map>

namespace platform
{

namespace
{

// What the desktop offers in place of each service. It lives as long as the running game, from its first use.
class DesktopServices : public System
{
public:
    std::unordered_map<std::type_index, std::shared_ptr<void>> services;
};
ENGINE_SYSTEM(DesktopServices, 0)

template <class Service, class Desktop>
Service& Find()
{
    if (Service* own = detail::replacement<Service>) return *own;
    auto& service = Runtime::Get().GetSystem<DesktopServices>().services[typeid(Service)];
    if (!service) service = std::make_shared<Desktop>();
    return *static_cast<Desktop*>(service.get());
}

}

// clang-format off
const ServiceSettings& Settings() { return Find<ServiceSettings, SettingsFiles>(); }
const DeviceInfo& Device() { return Find<DeviceInfo, DesktopDevice>(); }
AdService& Ads() { return Find<AdService, HouseAds>(); }
AnalyticsService& Analytics() { return Find<AnalyticsService, LocalAnalytics>(); }
AssetPackService& AssetPacks() { return Find<AssetPackService, FolderAssetPacks>(); }
AttributionService& Attribution() { return Find<AttributionService, LocalAttribution>(); }
ConsentService& Consent() { return Find<ConsentService, LocalConsent>(); }
GameService& GameServices() { return Find<GameService, LocalGameServices>(); }
RemoteValueService& RemoteValues() { return Find<RemoteValueService, KeptRemoteValues>(); }
SystemDialogService& SystemDialogs() { return Find<SystemDialogService, DrawnDialogs>(); }
TelemetryService& Telemetry() { return Find<TelemetryService, FrameTelemetry>(); }
// clang-format on

}
