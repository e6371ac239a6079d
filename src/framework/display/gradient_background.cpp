#include "framework/display/gradient_background.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"

namespace framework
{

SCENE_FIELDS(GradientBackground, TopColor, BottomColor, NormalisedTop, NormalisedBottom, GradientLayer)
SCENE_FIELDS(GradientBackgroundSplitMiddle, TopColor, MiddleColor, BottomColor, NormalisedTop, NormalisedMiddle,
             NormalisedBottom, GradientLayer)

namespace
{
struct Stop
{
    float height; // 0 the lower edge of the picture, 1 the upper
    Color color;
};

void TakeLayer(Component& component, int& layer)
{
    layer = Clamp(layer, 0, layers::Count - 1);
    if (auto* camera = component.Get<Camera>())
        camera->layers.bits |= 1u << layer;
    else
        log::Error("You must attach a GradientBackground script to the same gameobject as a Camera");
}

// Draws a sheet in front of the far end of what the camera sees.
void Draw(const Component& component, int layer, std::initializer_list<Stop> stops)
{
    const auto* camera = component.Get<Camera>();
    if (!camera) return;
    const float distance = camera->farDistance * 0.99f;
    const float halfHeight =
        camera->orthographic ? camera->size : distance * std::tan(glm::radians(camera->fieldOfView / 2));
    const float halfWidth = halfHeight * camera->Aspect();

    DrawList sheet;
    for (const Stop& stop : stops)
        for (float x : {-halfWidth, halfWidth})
            sheet.vertices.push_back({{x, (2 * stop.height - 1) * halfHeight}, {}, PackColor(stop.color)});
    for (uint32_t row = 0; row + 3 < sheet.vertices.size(); row += 2)
        for (uint32_t corner : {0, 1, 2, 2, 1, 3}) sheet.indices.push_back(row + corner);
    sheet.commands.push_back({.clip = {0, 0, -1, 0}, .indexCount = static_cast<uint32_t>(sheet.indices.size())});

    const Object& eye = component.Owner();
    Matrix4 place = glm::mat4_cast(eye.Rotation());
    place[3] = Vector4(eye.Position() + eye.Forward() * distance, 1);
    render::SubmitToWorld(sheet, place, layer);
}
}

void GradientBackground::OnCreate() { TakeLayer(*this, GradientLayer); }

void GradientBackground::OnLateFrame()
{
    Draw(*this, GradientLayer, {{NormalisedBottom, BottomColor}, {NormalisedTop, TopColor}});
}

void GradientBackgroundSplitMiddle::OnCreate() { TakeLayer(*this, GradientLayer); }

void GradientBackgroundSplitMiddle::OnLateFrame()
{
    Draw(*this, GradientLayer,
         {{NormalisedBottom, BottomColor}, {NormalisedMiddle, MiddleColor}, {NormalisedTop, TopColor}});
}

}
