// Where the outside services come from: platform::Ads(), platform::Device() and so on, each declared beside
// its interface. On a desktop the game serves itself (desktop/). A port to a device, or a test, puts its own
// in place of one by making it:
//
//     platform::Instead<platform::AdService, NetworkAds> ads;      // serves for as long as it lives
#pragma once

namespace platform
{

namespace detail
{
template <class Service>
inline Service* replacement = nullptr;
}

template <class Service, class Own>
class Instead : public Own
{
public:
    Instead() { detail::replacement<Service> = this; }
    ~Instead() { detail::replacement<Service> = nullptr; }
    Instead(const Instead&) = delete;
    Instead& operator=(const Instead&) = delete;
};

}
