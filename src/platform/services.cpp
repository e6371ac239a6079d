#include "platform/services.h"

#include "engine/core/runtime.h"
#include "platform/desktop/local_game_services.h"

#include <memory>
#include <typeindex>
#include <unordered_map>

namespace platform
{

namespace
{

// What the desktop offers in place of each service. It lives as long as the running game, from its first use.
class DesktopServices : public engine::System
{
public:
    std::unordered_map<std::type_index, std::shared_ptr<void>> services;
};
ENGINE_SYSTEM(DesktopServices, 0)

template <class Service, class Desktop>
Service& Find()
{
    if (Service* own = detail::replacement<Service>) return *own;
    auto& service = engine::Runtime::Get().GetSystem<DesktopServices>().services[typeid(Service)];
    if (!service) service = std::make_shared<Desktop>();
    return *static_cast<Desktop*>(service.get());
}

}

GameService& GameServices()
{
    return Find<GameService, LocalGameServices>();
}

}
