// An hour of the city's traffic: nobody gets stuck, nobody has an accident, and it takes little time.

#include "../tests/traffic/accidents.h"
#include "city/city_map.h"
#include "comparison.h"

// 200 cars; against reading the city's plan. A core drives 2,700 cars as fast as they are where the ratio is 300.
static void TrafficHour(benchmark::State& state)
{
    auto read = [] { return city::CityMap::Read(engine::resources::AssetFolder() / "resources/City/Town.city"); };
    const auto map = read();
    uint64_t seed = 0;
    std::string accident;
    auto drive = [&] {
        traffic::Drivers drivers(map->roads, ++seed);
        Fill(drivers, 200);
        double seconds = 0;
        for (int minute = 0; minute < 60 && accident.empty(); ++minute)
        {
            seconds += SecondsFor([&] {
                for (int i = 0; i < 600; ++i) drivers.Step((minute * 600 + i) * traffic::Drivers::Tick);
            });
            accident = FindAccident(drivers);
        }
        return seconds;
    };
    Compare(state, 10, drive, [&] { return SecondsFor(read); });
    if (!accident.empty()) state.SkipWithError(("Seed " + std::to_string(seed) + ": " + accident).c_str());
}
BENCHMARK(TrafficHour)->Unit(benchmark::kMillisecond)->Iterations(5);
