// What the game asks of the program that it runs in.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine::app
{

// At most so many; 60 at first.
void SetFrameRate(int framesPerSecond);
int FrameRate();

// In the player's browser, or in the store. Only web addresses and the store's links are opened, wherever they come from.
void OpenWebPage(std::string_view address);
// Those of this run, in order. Without a window none is really shown.
const std::vector<std::string>& OpenedWebPages();

// The game was started by a developer (--developer).
bool IsDevelopmentEditor();
void SetDevelopmentEditor(bool on);

}
