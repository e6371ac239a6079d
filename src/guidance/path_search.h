// Ways through the city, for all cars in it. Their questions wait in one queue, of which each frame answers a few, so
// that no frame stalls.
//
//     PathSearch search; // a member of the driver's class
//
//     search.Ask(here, goal, [this](const city::Route* way) { if (way) Follow(*way); });
//
// The answer comes before the frame is drawn, or in a later frame when many ask. It never comes once the PathSearch has
// gone, has dropped the question or has asked another one.
#pragma once

#include "city/road_graph.h"

#include <functional>
#include <memory>

class PathSearch
{
public:
    static constexpr int PerFrame = 16; // answers; each takes some 20 microseconds

    // None where no lane leads there, and when the city has gone meanwhile.
    using Answer = std::function<void(const city::Route* way)>;

    void Ask(city::LanePlace from, city::LanePlace to, Answer answer, city::RoadGraph::Cost cost = {});
    void Drop() { question.reset(); }
    bool IsPending() const { return question && !question->isAnswered; }

private:
    friend class PathSearches;
    struct Question
    {
        const city::RoadGraph* roads;
        city::LanePlace from, to;
        Answer answer;
        city::RoadGraph::Cost cost;
        bool isAnswered = false;
    };
    std::shared_ptr<Question> question; // the queue only watches it
};
