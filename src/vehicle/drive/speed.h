// The three names of a car's speed.
//
//     velocity           metres per second, as the physics has it
//     speed              what the speedometer shows; limits, signs and settings of cars mean this one
//     kilometres an hour what a radar at the roadside would measure: the town is a little larger than life
#pragma once

constexpr float ShownSpeed(float metresPerSecond) { return metresPerSecond * 2.7f; }
constexpr float KilometresPerHour(float shownSpeed) { return shownSpeed / 2.7f * 3.6f; }
