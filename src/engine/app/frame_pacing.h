// Frame pacing: evens out measured frame times. The display shows pictures at an even pace, however early or late the
// program wakes for each. No time is lost; what a frame is not told, later ones are.
#pragma once

namespace engine
{

class FramePacing
{
public:
    // How long the frame shall count, in seconds.
    float Frame(float measured);

private:
    float usual = 0; // length of the last frames
    float left = 0;  // measured, and not yet told
};

}
