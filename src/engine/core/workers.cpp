#include "engine/core/workers.h"

#include "engine/core/runtime.h"
#include "engine/core/time.h"

#include <atomic>

namespace engine
{

namespace
{

constexpr std::chrono::hours Patience{24};

class Workers : public System
{
public:
    ~Workers() override
    {
        for (auto& job : jobs) job.isDone(Patience);
    }

    void OnInput() override
    {
        const std::chrono::seconds wait = time::IsManual() ? Patience : std::chrono::hours(0);
        for (size_t i = 0, end = jobs.size(); i < end; ++i) // a callback may start more
            if (jobs[i].isDone(wait)) Finish(std::exchange(jobs[i].finish, {}));
        std::erase_if(jobs, [](auto& job) { return !job.finish; });
    }

    std::vector<detail::Job> jobs;

private:
    void Finish(const std::function<void()>& finish)
    {
        try
        {
            finish();
        }
        catch (const std::exception& error)
        {
            ReportException(nullptr, "a background job", error.what());
        }
    }
};
ENGINE_SYSTEM(Workers, 0)

}

void ShareAmongThreads(size_t count, const std::function<void(size_t)>& work)
{
    constexpr int Helpers = 3;
    std::atomic<size_t> next = 0;
    auto workOn = [&] {
        for (size_t i; (i = next++) < count;) work(i);
    };
    std::vector<std::future<void>> helpers;
    for (int i = 0; i < Helpers; ++i) helpers.push_back(std::async(std::launch::async, workOn));
    workOn();
    for (auto& helper : helpers) helper.get();
}

void detail::AddJob(Job job) { Runtime::Get().GetSystem<Workers>().jobs.push_back(std::move(job)); }

}
