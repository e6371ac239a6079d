// What was asked of scene.h and has not happened yet.
#pragma once

namespace engine::scenes
{

// Whether another scene takes the place of those that are there, once this frame is over.
bool IsChangeDue();
// Whether scenes were asked for that aren't there yet.
bool AreComing();

}
