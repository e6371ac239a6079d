#include "ui/helpers/screen_adaptation.h"

#include "core/state/device.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "framework/display/display_metrics.h"
#include "platform/device_info.h"

SCENE_FIELDS(DeviceSize)
SCENE_FIELDS(ScreenResManager, lowResPercent, midResPercent, maxpixelWidth)
SCENE_OPERATIONS(ScreenResManager, ChangeResolution, RevertResolution)
SCENE_FIELDS(InUprightWindow, position, size, rotation)
SCENE_FIELDS(CentredWhenAlone, neighbour)
SCENE_NEEDS(CentredWhenAlone, neighbour)

using namespace KRVGameConstants;

namespace
{
constexpr double LargestPhone = 6.5; // inches
constexpr float SameAspect = 0.02f;  // of width to height

constexpr std::pair<int, int> Aspects[] = {{3, 2},       {4, 3},       {5, 3},      {16, 9},    {16, 10},
                                           {80, 47},     {128, 69},    {128, 75},   {427, 240}, {2048, 1536},
                                           {2160, 1080}, {2436, 1125}, {2400, 1080}};
}

// ---- The screen

bool DeviceSize::isAspectRatio(int width, int height)
{
    const float aspect = static_cast<float>(screen::Width()) / static_cast<float>(screen::Height());
    return std::abs(static_cast<float>(width) / static_cast<float>(height) - aspect) <= SameAspect;
}

void DeviceSize::detectAspectRatio()
{
    for (size_t i = 0; i < std::size(Aspects); ++i)
        if (isAspectRatio(Aspects[i].first, Aspects[i].second)) m_curAspectRatio = static_cast<ScreenAspect>(i);
}

void DeviceSize::OnCreate()
{
    KeepAcrossScenes(Owner());
    detectAspectRatio();
    // Held upright too.
    isPhoneX |= m_curAspectRatio == ScreenAspect::ASPECT_2436_1125 || isAspectRatio(1080, 2160) ||
                isAspectRatio(1125, 2436) || isAspectRatio(1242, 2688) || isAspectRatio(2688, 1242);
    isOnePlus |= isAspectRatio(2400, 1080) || isAspectRatio(2340, 1080);
}

bool DeviceSize::isPhone()
{
    screenWidth = DisplayMetrics::GetPhysicalWidth();
    screenHeight = DisplayMetrics::GetPhysicalHeight();
    devSize = std::hypot(screenWidth, screenHeight);
    return devSize <= LargestPhone;
}

float ScreenResManager::SharpnessFor(int tier, int width) const
{
    if (tier > 1) return 1;
    const float part = tier == 1 ? midResPercent : lowResPercent;
    return std::min(part, static_cast<float>(maxpixelWidth) / static_cast<float>(std::max(width, 1)));
}

void ScreenResManager::ChangeResolution() const { render::SetSharpness(SharpnessFor(QLevel, screen::Width())); }
void ScreenResManager::RevertResolution() const { render::SetSharpness(1); }

// ---- Elements

void InUprightWindow::OnFrame()
{
    const bool isNow = screen::IsUpright();
    if (std::exchange(isUpright, isNow) == isNow) return;
    auto* box = Get<Box>();
    if (!box)
    {
        const Vector3 usual = Owner().LocalAngles();
        Owner().SetLocalAngles(rotation);
        rotation = usual;
        return;
    }
    std::swap(box->position, position);
    if (size != Vector2(0)) std::swap(box->size, size);
}

void CentredWhenAlone::OnFrame()
{
    const bool isNow = !neighbour->IsActive();
    if (std::exchange(isAlone, isNow) != isNow) std::swap(Get<Box>()->position.x, other);
}
