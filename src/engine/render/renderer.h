// Draws every running camera of the loaded scenes, then what the interface submitted.
#pragma once

#include "engine/core/math.h"
#include "engine/core/runtime.h"
#include "engine/render/draw_list.h"

#include <filesystem>
#include <memory>

struct SDL_Window;

namespace engine::render
{

// The picture goes to a window, or to a buffer of its own where there is none. Without either nothing is drawn, and
// everything else works all the same.
void OpenWindow(SDL_Window* window);
bool OpenOffscreen(int width, int height);
bool IsOpen();
void Close();
// Draws nothing until it is opened off screen again, which is quick: whatever it has read stays.
void Rest();

// For this frame only. Lists on the screen are drawn over all cameras, from the lowest order to the highest.
void SubmitToScreen(const DrawList& list, int order);
void SubmitToScreen(std::shared_ptr<const DrawList> list, int order); // without a copy
// The order is that of MeshRenderer, among what is transparent.
void SubmitToWorld(const DrawList& list, const Matrix4& place, int layer, int order = 0);

// The last picture, as a PNG file.
bool SaveShot(const std::filesystem::path& file);

// 6, 7 and 8: from the weakest device to the strongest. A window without a GPU stays at 6.
void SetQuality(int tier);
int Quality();
// The part of the screen's width and height in which cameras draw the world, at most. The interface is always sharp.
void SetSharpness(float most);

}
