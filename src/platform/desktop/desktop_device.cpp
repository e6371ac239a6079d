#include "platform/desktop/desktop_device.h"

#include "engine/storage/files.h"

#include <sys/utsname.h>
#include <unistd.h>

namespace platform
{

namespace
{

constexpr long Megabyte = 1024 * 1024;

std::string FirstLine(const std::filesystem::path& file)
{
    const std::string text = files::Read(file).value_or("");
    return text.substr(0, text.find('\n'));
}

// Megabytes; 0 where the driver does not say.
int GraphicsMemory()
{
    long most = 0;
    std::error_code missing;
    for (const auto& card : std::filesystem::directory_iterator("/sys/class/drm", missing))
        most = std::max(most, std::atol(FirstLine(card.path() / "device/mem_info_vram_total").c_str()));
    return static_cast<int>(most / Megabyte);
}

}

DesktopDevice::DesktopDevice()
{
    utsname system{};
    uname(&system);
    model = FirstLine("/sys/class/dmi/id/product_name");
    if (model.empty()) model = system.machine;
    systemVersion = std::atoi(system.release);
    memory = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
    graphicsMemory = GraphicsMemory();
    if (graphicsMemory == 0) graphicsMemory = memory / 2; // built-in graphics may take as much
    limitsTracking = true;
}

}
