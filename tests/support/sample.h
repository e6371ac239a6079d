// Of cases that take long, `./test` runs one in so many, others each day. By name all of them run.
//
//     INSTANTIATE_TEST_SUITE_P(Level, CareerLessons, testing::ValuesIn(SampleOf(lessons, 6)));
#pragma once

#include <cstdlib>
#include <iterator>
#include <vector>

template <class Cases>
auto SampleOf(const Cases& all, int oneIn)
{
    const char* day = std::getenv("SAMPLE_OF_DAY");
    std::vector<std::decay_t<decltype(*std::begin(all))>> sample;
    int number = day ? std::atoi(day) : 0;
    for (const auto& each : all)
        if (!day || number++ % oneIn == 0) sample.push_back(each);
    return sample;
}
