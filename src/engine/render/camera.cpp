#include "engine/render/camera.h"

#include "engine/app/screen.h"
#include "engine/core/scene.h"
#include "engine/render/frustum.h"
#include "engine/render/running.h"
#include "engine/render/texture.h"

namespace engine
{

SCENE_FIELDS(Camera, clear, background, depth, fieldOfView, orthographic, size, nearDistance, farDistance, view, layers,
             layerDistances, layerDistanceScale, target, mirrored, quality)

void Camera::OnEnable() { Running<Camera>::Add(*this); }
void Camera::OnDisable() { Running<Camera>::Remove(*this); }

Camera* Camera::Main()
{
    for (Camera* camera : Running<Camera>::All())
        if (camera->Owner().HasTag("MainCamera")) return camera;
    // The creation hooks of a scene may run before those of its camera.
    if (scenes::IsArriving())
        for (Camera* camera : FindComponents<Camera>())
            if (camera->Owner().HasTag("MainCamera") && camera->IsEnabled()) return camera;
    return nullptr;
}

Rect Camera::PixelView() const
{
    const auto width = static_cast<float>(target ? target->width : screen::Width());
    const auto height = static_cast<float>(target ? target->height : screen::Height());
    return {view.x * width, view.y * height, view.width * width, view.height * height};
}

float Camera::Aspect() const
{
    const Rect pixels = PixelView();
    return pixels.height > 0 && pixels.width > 0 ? pixels.width / pixels.height : 1;
}

Matrix4 Camera::ViewMatrix() const
{
    const Quaternion turnBack = glm::conjugate(Owner().Rotation());
    return glm::translate(glm::mat4_cast(turnBack), -Owner().Position());
}

Matrix4 Camera::ProjectionMatrix() const
{
    const float aspect = Aspect();
    if (orthographic) return glm::ortho(-size * aspect, size * aspect, -size, size, nearDistance, farDistance);
    return glm::perspective(glm::radians(Clamp(fieldOfView, 1.0f, 179.0f)), aspect, nearDistance, farDistance);
}

// The picture's edges lie at -1 and 1.
Vector3 Camera::ScreenToWorld(Vector3 point) const
{
    const Rect pixels = PixelView();
    const Vector2 share = (Vector2(point) - Vector2(pixels.x, pixels.y)) / pixels.Size() * 2.0f - 1.0f;
    const float up = orthographic ? size : std::tan(glm::radians(fieldOfView) / 2) * point.z;
    const Vector3 fromCamera(share.x * Side() * up * Aspect(), share.y * up, point.z);
    return Owner().Position() + Owner().Rotation() * fromCamera;
}

Vector3 Camera::WorldToScreen(Vector3 point) const
{
    const Rect pixels = PixelView();
    const Vector3 fromCamera = glm::conjugate(Owner().Rotation()) * (point - Owner().Position());
    const float up = orthographic ? size : std::tan(glm::radians(fieldOfView) / 2) * fromCamera.z;
    const Vector2 share = Vector2(fromCamera.x * Side() / Aspect(), fromCamera.y) / (up == 0 ? 1 : up);
    return {Vector2(pixels.x, pixels.y) + (share + 1.0f) / 2.0f * pixels.Size(), fromCamera.z};
}

Ray Camera::ScreenRay(Vector2 point) const
{
    const Vector3 near = ScreenToWorld({point, nearDistance});
    return {near, Normalized(ScreenToWorld({point, nearDistance + 1}) - near)};
}

bool Camera::Sees(const Bounds& box) const { return Frustum(ProjectionMatrix() * ViewMatrix()).Meets(box); }

}
