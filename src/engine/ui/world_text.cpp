#include "engine/ui/world_text.h"

#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/running.h"
#include "engine/ui/text/glyph_drawing.h"

namespace engine
{

SCENE_FIELDS(WorldText, text, size, width, color, font, bold, facesCamera)
SCENE_OPERATIONS(WorldText, SetText)

void WorldText::OnEnable() { Running<WorldText>::Add(*this); }
void WorldText::OnDisable() { Running<WorldText>::Remove(*this); }

void WorldText::Build()
{
    constexpr float Sharpness = 64; // pixels for the size of the font
    list.Clear();
    if (size <= 0) return;
    TextLayout layout;
    layout.SetText(text, {.font = font, .bold = bold}, size);
    layout.Fill(size, width > 0 ? width : TextLayout::Endless, 1);
    const Vector2 room = layout.Size();
    layout.Align(0.5f, room.x);
    Painter painter(list, TextureAtlas::OfWorld(), Sharpness / size, Sharpness / size);
    DrawGlyphs(painter, layout, {-room.x / 2, room.y / 2}, {color});
    painter.Flush();
}

void WorldText::Submit()
{
    Look wanted{text, size, width, color, font, bold, TextureAtlas::OfWorld().Generation()};
    if (wanted != built)
    {
        built = std::move(wanted);
        Build();
    }
    if (list.indices.empty()) return;
    Matrix4 place = Owner().WorldMatrix();
    if (const Camera* camera = Camera::Main(); facesCamera && camera)
    {
        place = glm::mat4_cast(camera->Owner().Rotation()) * glm::scale(Matrix4(1), Owner().Scale());
        place[3] = Vector4(Owner().Position(), 1);
    }
    render::SubmitToWorld(list, place, Owner().layer);
}

}
