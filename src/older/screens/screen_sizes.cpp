#include "older/screens/screen_sizes.h"

#include "core/state/run.h"
#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/ui/interface.h"
#include "platform/device_info.h"
#include "ui/helpers/screen_adaptation.h"

SCENE_FIELDS(AdjustScaleForLowEnd, xScale, yScale)
SCENE_FIELDS(AdjustScaleForTab, xScale, yScale)
SCENE_FIELDS(IpadPositionChanger, xposition, yposition, width, height, setAnchorPosition, isIngameNotificationPanel)
SCENE_FIELDS(MoveTtitleInsideIphoneX, xposition)
SCENE_FIELDS(MoveUIInsideIphoneX, xposition)
SCENE_FIELDS(SetNativeSize)
SCENE_FIELDS(dpi, panel)

using namespace KRVGameConstants;

namespace
{
constexpr int LittleMemory = 2048;   // megabytes
constexpr float DragOfFullScale = 5; // pixels
constexpr float LargerPicture = 1.5f;
}

void AdjustScaleForLowEnd::OnStart()
{
    if (platform::Device().memory <= LittleMemory) Owner().SetLocalScale({xScale, yScale, 1});
}

void AdjustScaleForTab::OnStart()
{
    if (!DeviceSize::isPhone()) Owner().SetLocalScale({xScale, yScale, 1});
}

void IpadPositionChanger::OnStart()
{
    auto* box = Get<Box>();
    if (!box || DeviceSize::isPhone()) return;
    if (isIngameNotificationPanel || !setAnchorPosition) box->position = {xposition, yposition};
    if (isIngameNotificationPanel || setAnchorPosition) box->size = {width, height};
}

bool IpadPositionChanger::IsTablet()
{
    constexpr int Pixels = 800; // on its longer side
    return std::max(screen::Width(), screen::Height()) >= Pixels && !DeviceSize::isPhone();
}

void MoveTtitleInsideIphoneX::OnEnable()
{
    if (auto* box = Get<Box>(); box && isPhoneX) box->position.x = xposition;
}

void SetNativeSize::OnStart()
{
    if (isCurrentLevelTypeControls || isCurrentLevelTypeBonus) Owner().SetLocalScale({LargerPicture, LargerPicture, 1});
}

void dpi::OnStart()
{
    if (!panel) panel = FindObject("Canvas");
    if (panel) ui::SetDragThreshold(std::floor(glm::length(panel->LocalScale()) * DragOfFullScale));
}
