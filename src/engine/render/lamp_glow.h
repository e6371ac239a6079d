// What can be seen of lamps themselves: the shine around them, and their light in the air.
#pragma once

namespace engine
{

class CameraView;
class Billboards;

void DrawLampGlow(Billboards& billboards, const CameraView& view, bool night);

}
