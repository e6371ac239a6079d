// Contact shadows: a soft dark patch below what stands on the ground, also where no sun reaches. Cars and people, which are
// made of parts, bring their own (Effects/CarShadow, Effects/PersonShadow).
#pragma once

#include "engine/render/culling_list.h"

#include <span>

namespace engine
{

class Billboards;
class CameraView;

inline constexpr float FarthestContactShadow = 70; // metres
void DrawContactShadows(Billboards& billboards, const CameraView& view, std::span<const CullingEntry* const> standing);

}
