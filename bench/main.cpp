#include "engine/core/log.h"
#include "engine/storage/files.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <unistd.h>

namespace
{

// Shows the runs as ever, and keeps what has a limit for the end.
class Reporter : public benchmark::ConsoleReporter
{
public:
    Reporter() : ConsoleReporter(isatty(STDOUT_FILENO) ? OO_ColorTabular : OO_Tabular) {}

    struct Line
    {
        std::string name;
        double value, limit;
    };
    std::vector<Line> lines;
    bool failed = false;

    void ReportRuns(const std::vector<Run>& runs) override
    {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs)
        {
            failed |= run.error_occurred;
            for (const auto& [name, value] : run.counters)
                if (const auto limit = run.counters.find(name + " limit"); limit != run.counters.end())
                    lines.push_back({run.run_name.function_name + " " + name, value, limit->second});
        }
    }
};

}

int main(int argc, char** argv)
{
    setenv("ALSOFT_DRIVERS", "null", true); // nothing is heard
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 2;
    engine::files::SetDataFolder(std::filesystem::temp_directory_path() / "bench-data");
    engine::log::SetLowest(engine::log::Level::Warning);

    Reporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    bool failed = reporter.failed;
    for (const auto& [name, value, limit] : reporter.lines)
    {
        fmt::print("{:30} {:6.2f}   limit {:.1f}{}\n", name, value, limit, value > limit ? "   TOO MUCH" : "");
        failed |= value > limit;
    }
    return failed;
}
