// Jobs that take too long for a frame. They run on a thread of their own and hand their result to the main
// thread.
//
//     RunInBackground([bytes] { return Decode(bytes); }, [](Picture picture) { ... });
//     Picture picture = co_await InBackground([bytes] { return Decode(bytes); });
//
// Give a job copies of what it works on: scene objects, assets and Refs belong to the main thread. Results
// arrive at the beginning of a frame. The end of the game needn't wait for jobs that still run: what they write is whole, or
// made again.
#pragma once

#include "engine/core/routine.h"

#include <chrono>
#include <functional>
#include <future>
#include <memory>
#include <type_traits>

namespace engine
{

namespace detail
{
struct Job
{
    std::function<bool(std::chrono::seconds)> isDone; // waits so long for it
    std::function<void()> finish;                     // on the main thread
};
void AddJob(Job job);

template <class Work>
auto StartJob(Work work)
{
    return std::make_shared<std::future<std::invoke_result_t<Work>>>(std::async(std::launch::async, std::move(work)));
}

template <class T>
auto WaitFor(std::shared_ptr<std::future<T>> result)
{
    return [result](std::chrono::seconds most) { return result->wait_for(most) == std::future_status::ready; };
}

template <class T>
struct JobResult : Routine::promise_type::Pause
{
    std::shared_ptr<std::future<T>> result;
    T await_resume() { return result->get(); }
};
}

// Work on each of `count` things, by several threads at once; returns when all of it is done.
void ShareAmongThreads(size_t count, const std::function<void(size_t)>& work);

// An exception that the job throws is logged, and `done` is not called.
template <class Work, class Done>
void RunInBackground(Work work, Done done)
{
    auto result = detail::StartJob(std::move(work));
    detail::AddJob({detail::WaitFor(result), [result, done] {
                        if constexpr (std::is_void_v<std::invoke_result_t<Work>>)
                            result->get(), done();
                        else
                            done(result->get());
                    }});
}

// Plain data, such as the texts of a city's files: freeing them takes half a frame.
template <class T>
void FreeInBackground(T data)
{
    const auto kept = std::make_shared<T>(std::move(data));
    RunInBackground([kept] { *kept = T(); }, [] {});
}

// To be awaited in a routine, which gets the result, or the exception that the job threw.
template <class Work>
class InBackground
{
public:
    explicit InBackground(Work work) : result(detail::StartJob(std::move(work)))
    {
        detail::AddJob({detail::WaitFor(result), [done = done] { *done = true; }});
    }

    auto AwaitIn(Routine::promise_type& routine)
    {
        routine.await_transform(Until([done = done] { return *done; }));
        return detail::JobResult<std::invoke_result_t<Work>>{{}, result};
    }

private:
    std::shared_ptr<std::future<std::invoke_result_t<Work>>> result;
    std::shared_ptr<bool> done = std::make_shared<bool>(false);
};

}
