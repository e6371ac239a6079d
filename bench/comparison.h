// Two ways of doing the same, measured in turn inside one process: their ratio says the same on any machine.
//
//     static void Drawing(benchmark::State& state) { Compare(state, 1.5, [&] { OurWay(); }, [&] { PlainWay(); }); }
//     BENCHMARK(Drawing);
//
// bench/run ends with a line for each, and fails where a ratio is over its limit.
#pragma once

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

template <class F>
double SecondsFor(F&& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

inline double Median(std::vector<double>& values)
{
    std::ranges::nth_element(values, values.begin() + values.size() / 2);
    return values[values.size() / 2];
}

// A value that must not get greater.
inline void Limit(benchmark::State& state, const std::string& what, double value, double limit)
{
    state.counters[what] = value;
    state.counters[what + " limit"] = limit;
}

// Both sides answer how many seconds they took, or are timed from outside where they answer nothing.
template <class F, class G>
void Compare(benchmark::State& state, double limit, F ours, G plain)
{
    auto time = [](auto& side) {
        if constexpr (std::is_void_v<decltype(side())>)
            return SecondsFor(side);
        else
            return side();
    };
    std::vector<double> ourTimes, plainTimes, ratios;
    time(ours), time(plain); // warm up
    for (auto _ : state)
    {
        ourTimes.push_back(time(ours));
        plainTimes.push_back(time(plain));
        ratios.push_back(ourTimes.back() / plainTimes.back());
    }
    if (ourTimes.empty()) return; // an error ended it
    state.counters["ours_ms"] = Median(ourTimes) * 1000;
    state.counters["plain_ms"] = Median(plainTimes) * 1000;
    Limit(state, "ratio", Median(ratios), limit); // of neighbours, for a machine has its moods
}
