// Touch, keyboard and tilt input. The mouse is a finger.
//
// On a desktop the keyboard presses the very controls that a finger would: an interface element with a
// KeyBinding is held while its key is. Game code asks for keys only where a development key is meant.
#pragma once

#include "engine/core/math.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine::input
{

enum class Phase { Began, Moved, Resting, Ended };

struct Touch
{
    int finger;       // the same from Began to Ended
    Vector2 position; // pixels from the lower left corner
    Vector2 delta;    // since the last frame
    Phase phase;
};

// The fingers of this frame. One phase a frame for each, however quick it is: a tap shows as Began, then as
// Ended.
const std::vector<Touch>& Touches();
// Off: only the first finger on the screen counts.
void SetMultiTouch(bool several);

// The mouse while it is not pressed, which is no finger yet; none on a touch screen.
std::optional<Vector2> MousePosition();
// Notches in this frame: x to the right, y away from the player.
Vector2 Wheel();

// Keys by their name on the keyboard: "A", "Left", "Space", "Escape"; also "Right Button" and "Middle Button" of the mouse.
bool IsKeyDown(std::string_view key);
bool WasKeyPressed(std::string_view key); // in this frame
bool WasKeyReleased(std::string_view key);
bool WasKeyTyped(std::string_view key); // pressed, or repeated because it is held; for text fields
const std::string& TypedText();         // in this frame, UTF-8
// -1..1 from the arrow keys and WASD: "Horizontal", "Vertical". "Mouse X", "Mouse Y": how far the first finger has moved in
// this frame; 54 units are the height of the screen.
float Axis(std::string_view name);
// The back key of the device; Escape on a desktop.
bool WasBackPressed();

// In units of gravity; x is the sideways tilt. On a desktop the horizontal axis tilts the device.
Vector3 Acceleration();

// What the window, a script or a test feeds in; it counts from the next frame on.
void SendTouch(int finger, Phase phase, Vector2 position);
void SendMouse(std::optional<Vector2> position);
void SendWheel(Vector2 notches);
void SendKey(std::string_view key, bool down);
void SendText(std::string_view text);
void SendAcceleration(Vector3 acceleration);

}
