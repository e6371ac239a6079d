#include "guidance/path_search.h"

#include "engine/core/runtime.h"

#include <deque>

class PathSearches : public System
{
public:
    std::deque<std::weak_ptr<PathSearch::Question>> queue;

private:
    void OnFrameDone() override
    {
        for (int answered = 0; answered < PathSearch::PerFrame && !queue.empty();)
        {
            const auto question = queue.front().lock();
            queue.pop_front();
            if (!question) continue;
            ++answered;
            Answer(*question);
        }
    }

    static void Answer(PathSearch::Question& question)
    {
        question.isAnswered = true;
        std::optional<city::Route> way;
        if (question.roads && question.roads == city::RoadGraph::Current())
            way = question.roads->FindRoute(question.from, question.to, question.cost);
        try
        {
            question.answer(way ? &*way : nullptr);
        }
        catch (const std::exception& error)
        {
            ReportException(nullptr, "the answer to a path search", error.what());
        }
    }
};
ENGINE_SYSTEM(PathSearches, -65) // after the traffic has moved, before anything is drawn

void PathSearch::Ask(city::LanePlace from, city::LanePlace to, Answer answer, city::RoadGraph::Cost cost)
{
    question =
        std::make_shared<Question>(Question{city::RoadGraph::Current(), from, to, std::move(answer), std::move(cost)});
    Runtime::Get().GetSystem<PathSearches>().queue.push_back(question);
}
