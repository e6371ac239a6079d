#include "engine/core/log.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <unistd.h>

namespace
{

// Shows the runs as ever, and keeps the comparisons among them for the end.
class Reporter : public benchmark::ConsoleReporter
{
public:
    Reporter() : ConsoleReporter(isatty(STDOUT_FILENO) ? OO_ColorTabular : OO_Tabular) {}

    struct Line
    {
        std::string name;
        double ratio, limit;
    };
    std::vector<Line> lines;
    bool failed = false;

    void ReportRuns(const std::vector<Run>& runs) override
    {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs)
        {
            failed |= run.error_occurred;
            if (run.counters.contains("limit"))
                lines.push_back({run.run_name.function_name, run.counters.at("ratio"), run.counters.at("limit")});
        }
    }
};

}

int main(int argc, char** argv)
{
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 2;
    engine::log::SetLowest(engine::log::Level::Warning);

    Reporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    bool failed = reporter.failed;
    for (const auto& [name, ratio, limit] : reporter.lines)
    {
        fmt::print("{:30} {:6.2f}   limit {:.1f}{}\n", name, ratio, limit, ratio > limit ? "   TOO SLOW" : "");
        failed |= ratio > limit;
    }
    return failed;
}
