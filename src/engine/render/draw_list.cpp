#include "engine/render/draw_list.h"

namespace engine
{

void DrawList::Clear()
{
    vertices.clear();
    indices.clear();
    commands.clear();
}

}
