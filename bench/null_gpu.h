// A GPU that takes every call and draws nothing: what then remains of drawing is our own part. Counts what it was asked for.
//
//     render::OpenOffscreen(1280, 720);
//     NullGpu gpu;
#pragma once

#include <functional>
#include <vector>

class NullGpu
{
public:
    NullGpu();
    ~NullGpu(); // the real functions are back

    long calls = 0, triangles = 0;
    long draws = 0;  // calls that draw
    long joined = 0; // meshes in those that draw many at once

private:
    template <class Answer, class... Arguments>
    void Replace(Answer (*&function)(Arguments...), Answer (*with)(Arguments...));
    template <class... Functions>
    void Silence(Functions&... functions);

    std::vector<std::function<void()>> undo;
};
