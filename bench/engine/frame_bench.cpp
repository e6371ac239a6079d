// What a frame costs for each component that takes part in it, against a virtual call.

#include "comparison.h"
#include "engine/core/object.h"
#include "engine/core/runtime.h"

using namespace engine;

namespace
{

constexpr int ObjectCount = 10000, FramesAtOnce = 20;

class Counter : public Component
{
    COMPONENT(Counter)
public:
    int frames = 0;

private:
    void OnFrame() override { ++frames; }
};

struct Plain
{
    virtual ~Plain() = default;
    virtual void Frame() = 0;
    int frames = 0;
};
// Two kinds, so that the compiler can't know which function a call means.
struct Adder : Plain
{
    void Frame() override { ++frames; }
};
struct Taker : Plain
{
    void Frame() override { --frames; }
};

}

static void FrameHooks(benchmark::State& state)
{
    Runtime runtime;
    std::vector<std::unique_ptr<Plain>> plain;
    for (int i = 0; i < ObjectCount; ++i)
    {
        CreateObject("Counter").Add<Counter>();
        if (i < ObjectCount / 2)
            plain.push_back(std::make_unique<Adder>());
        else
            plain.push_back(std::make_unique<Taker>());
    }
    Compare(
        state, 2,
        [&] {
            for (int i = 0; i < FramesAtOnce; ++i) runtime.Frame(0);
        },
        [&] {
            for (int i = 0; i < FramesAtOnce; ++i)
                for (auto& one : plain) one->Frame();
        });
}
BENCHMARK(FrameHooks)->Unit(benchmark::kMicrosecond)->Iterations(200);
