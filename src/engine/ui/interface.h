// The interface as a whole: hit tests, that is, what lies under a finger, and fingers for scripts and tests.
#pragma once

#include "engine/core/math.h"
#include "engine/core/object.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine::ui
{

// Whether a finger (or any, with -1) is on something that catches it: then the world behind gets no touch.
bool IsPointerOverInterface(int finger = -1);
// What catches a finger there, the topmost first. Pixels from the lower left corner.
std::vector<Object*> ObjectsAt(Vector2 pixel);

// The control touched last; text fields write while they are it.
Object* Selected();
void Select(Object* object);
// Whether a text field has the keyboard: keys then write, and do nothing else.
bool IsWriting();

// Layouts and places of all elements now, instead of at the end of the frame.
void UpdateLayout();
// How far a finger moves before that is a drag, in pixels. By default 10 units of the canvas.
void SetDragThreshold(float pixels);

// A pixel at which a finger would reach the element; none where it is hidden, covered or outside the screen.
std::optional<Vector2> FreePointOf(Object& element);
// What keeps a player from pressing the element, given by its path or name; empty where nothing does.
std::string ObstacleTo(std::string_view element);
// Whether a player sees something of the object. What is no element of the interface only has to be active.
bool IsShown(const Object& object);
// Whether a text that the player can see holds these words.
bool Shows(std::string_view words);

// Fingers of the game's own, for keys, scripts and tests. They touch the screen in the next frame.
int Touch(Vector2 pixel, bool isKey = false);
bool IsOwnFinger(int finger);
bool IsKey(int finger);                             // which holds an element as a finger would
bool HasPressed(int finger, const Object& element); // or something in it
void Drag(int finger, Vector2 toPixel);
void Release(int finger);

// Taps an element given by its path ("/HUD/Play") or its name, as a player would: what can't be reached or
// does not react can't be pressed. That is logged, and the answer is false.
bool Press(std::string_view element);
// The same, but the finger stays until Release. -1 when it can't be pressed.
int Hold(std::string_view element);

}
