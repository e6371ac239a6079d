#include "engine/ui/world_text.h"

namespace engine
{

SCENE_FIELDS(WorldText, text, size, width, color, font, bold, facesCamera)
SCENE_OPERATIONS(WorldText, SetText)

WorldText::WorldText() = default;
WorldText::~WorldText() = default;

}
