// What can be seen of lamps themselves: the shine around them, and their light in the air.
#pragma once

namespace engine
{

class CameraView;
class Patches;

void DrawLampGlow(Patches& patches, const CameraView& view, bool night);

}
