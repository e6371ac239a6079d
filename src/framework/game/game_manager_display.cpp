// How the game manager measures the display and notices that it has changed.

#include "engine/render/camera.h"
#include "framework/display/display_metrics.h"
#include "framework/game/game_manager.h"
#include "framework/game/game_messages.h"

namespace framework
{

namespace screen = engine::screen;

namespace
{
Vector2 Resolution() { return {screen::Width(), screen::Height()}; }

// A device that lies flat has no new orientation.
bool IsDefinite(screen::Orientation orientation)
{
    using enum screen::Orientation;
    return orientation != Unknown && orientation != FaceUp && orientation != FaceDown;
}
}

void GameManager::SetDisplayProperties()
{
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const Vector2 size = Resolution();
    const float toXYPlane = -camera->Owner().Position().z;
    WorldBottomLeftPosition = camera->ScreenToWorld({0, 0, 0});
    WorldTopRightPosition = camera->ScreenToWorld({size, 0});
    WorldBottomLeftPositionXYPlane = camera->ScreenToWorld({0, 0, toXYPlane});
    WorldTopRightPositionXYPlane = camera->ScreenToWorld({size, toXYPlane});
    WorldSize = WorldTopRightPosition - WorldBottomLeftPosition;
    AspectRatioMultiplier = camera->Aspect() * 0.75f;
    PhysicalScreenHeightMultiplier = ReferencePhysicalScreenHeightInInches / DisplayMetrics::GetPhysicalHeight();
}

Routine GameManager::CheckDisplay()
{
    Vector2 resolution = Resolution();
    screen::Orientation orientation = screen::DeviceOrientation();
    while (true)
    {
        if (Resolution() != resolution)
        {
            Vector2 old = std::exchange(resolution, Resolution());
            SetDisplayProperties();
            messenger.QueueMessage(ResolutionChangedMessage(resolution, old));
            OnResolutionChange(resolution);
        }
        if (IsDefinite(screen::DeviceOrientation()) && screen::DeviceOrientation() != orientation)
        {
            screen::Orientation old = std::exchange(orientation, screen::DeviceOrientation());
            SetDisplayProperties();
            messenger.QueueMessage(DeviceOrientationChangedMessage(orientation, old));
            OnOrientationChange(orientation);
        }
        co_await Seconds(DisplayChangeCheckDelay);
    }
}

}
