// Dynamic resolution, where the processor has to draw: gives up sharpness step by step until the game
// runs smoothly, and takes it back.
#pragma once

#include <algorithm>
#include <chrono>
#include <cmath>

namespace engine
{

class DynamicResolution
{
public:
    using Seconds = std::chrono::duration<float>;

    // The share of the picture's width and height.
    float Sharpness() const { return std::pow(0.85f, static_cast<float>(step)); }

    // How long a frame took to draw.
    void Took(Seconds time)
    {
        sum += time;
        if (++frames < Look) return;
        const float average = (sum / frames).count();
        if (average > Slow) step = std::min(step + 1, Coarsest);
        if (average < Quick) step = std::max(step - 1, 0);
        sum = {};
        frames = 0;
    }

private:
    static constexpr float Slow = 0.04f, Quick = 0.02f; // seconds
    static constexpr int Look = 20;                     // frames between two changes
    static constexpr int Coarsest = 4;                  // about half

    Seconds sum{0};
    int frames = 0, step = 0;
};

}
