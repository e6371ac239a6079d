// The game's clocks. A test or a headless run sets them by hand, so that nothing has to wait.
#pragma once

#include <chrono>
#include <cstdint>

namespace engine
{
class Tracked;
}

namespace engine::time
{

inline constexpr float PhysicsStep = 0.03f;  // seconds at normal speed
inline constexpr float LongestFrame = 0.33f; // a longer one is cut, so that physics never has to catch up for long

// Game time: seconds since the start, slowed and stopped by the scale.
double Now();
float Delta();          // of this frame; 0 while the game stands still. In a physics step: the length of the step
float SinceSceneLoad(); // game time since the last single scene was loaded

// Real time, whatever the scale.
double RealNow();
float RealDelta();
uint64_t FrameCount();

// 1 is normal, 0 stops physics and game time. The physics step follows: 0.03 s of real time at every slower speed.
float Scale();
float FixedStep();
// 0..1: how much of the time to the next physics step has passed.
float SinceStep();

// Whoever slows, stops or hurries the game holds its time until he lets go, or is destroyed. The slowest hold counts; without
// any, the scale is 1.
//
//     time::Hold(*this, 0);
//     time::Release(*this);
void Hold(Tracked& holder, float scale); // in place of what it held before
void Release(const Tracked& holder);
void EndSlowMotion(); // of whoever holds it: the driver has reacted. What stands still waits

// Whether frames follow each other as fast as they are computed, as in a test or a headless run. Whatever works beside
// the game then keeps pace with its frames; with a window, frames wait for nothing.
bool IsManual();
void SetManual(bool manual);

// The date of the device.
std::chrono::system_clock::time_point Date();
// Shifts it, as turning the device's clock does, or holds it still for a test.
void SetDate(std::chrono::system_clock::time_point date);

}
