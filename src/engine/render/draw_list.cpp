/*
 * Packs colours for vertices, clamped and rounded so that 0.5 becomes 128, and empties lists for
 * reuse.
 */
#include "engine/render/draw_list.h"

namespace engine
{

uint32_t PackColor(Color color)
{
    const auto byte = [](float value) { return static_cast<uint32_t>(Clamp01(value) * 255 + 0.5f); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

void DrawList::Clear()
{
    vertices.clear();
    indices.clear();
    commands.clear();
}

}
