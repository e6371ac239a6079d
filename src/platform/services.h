// Where the outside services come from: platform::Ads(), platform::Device() and so on, each declared beside
// its interface. On a desktop the game serves itself (desktop/). A port to a device, or a test, puts its own
// in place:
//
//     platform::Use<platform::GameService>(&mine);      // none brings the game's own back
#pragma once

#include <type_traits>

namespace platform
{

namespace detail
{
template <class Service>
inline Service* replacement = nullptr;
}

template <class Service>
void Use(std::type_identity_t<Service>* own)
{
    detail::replacement<Service> = own;
}

}
