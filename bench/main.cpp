#include "engine/core/log.h"
#include "engine/storage/files.h"

#include <algorithm>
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
        std::string benchmark, value;
        double least, limit;
        bool IsOver() const { return least > limit; }
    };
    std::vector<Line> lines;
    bool failed = false;

    // A filter for what is over its limit; empty where nothing is.
    std::string Over() const
    {
        std::string names;
        for (const Line& line : lines)
            if (line.IsOver()) names += (names.empty() ? "^(" : "|") + line.benchmark;
        return names.empty() ? names : names + ")(/|$)";
    }

    void ReportRuns(const std::vector<Run>& runs) override
    {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs)
        {
            failed |= run.error_occurred;
            for (const auto& [name, value] : run.counters)
                if (const auto limit = run.counters.find(name + " limit"); limit != run.counters.end())
                    Take({run.run_name.function_name, name, value, limit->second});
        }
    }

private:
    void Take(const Line& line)
    {
        auto isSame = [&](const Line& each) { return each.benchmark == line.benchmark && each.value == line.value; };
        const auto known = std::ranges::find_if(lines, isSame);
        known == lines.end() ? lines.push_back(line) : void(known->least = std::min(known->least, line.least));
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
    // Whoever else uses this machine takes its memory's time for seconds or minutes. What is too much is too much each time.
    constexpr int Tries = 5;
    for (int i = 1; i < Tries && !reporter.Over().empty(); ++i)
        benchmark::RunSpecifiedBenchmarks(&reporter, reporter.Over());
    for (const auto& line : reporter.lines)
        fmt::print("{:30} {:6.2f}   limit {:.1f}{}\n", line.benchmark + " " + line.value, line.least, line.limit,
                   line.IsOver() ? "   TOO MUCH" : "");
    return reporter.failed || !reporter.Over().empty();
}
