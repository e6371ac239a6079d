#include "engine/app/screen.h"
#include "engine/net/http.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"

#include <chrono>
#include <gtest/gtest.h>
#include <map>
#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
// All that a test writes lies there, and goes with it.
std::filesystem::path FolderOf(pid_t test)
{
    static const auto shared = std::filesystem::temp_directory_path();
    return shared / ("driving-school-test-" + std::to_string(test));
}

// Processors that this process may use: containers and `taskset` grant fewer than there are.
size_t ProcessorCount()
{
    cpu_set_t granted;
    return ::sched_getaffinity(0, sizeof granted, &granted) == 0 ? CPU_COUNT(&granted) : 1;
}

// Runs the chosen tests in a process each, as many at once as there are processors. So each of them begins with what a
// freshly started game has, whatever ran before it. A single test runs right here, as debuggers like it.
class ProcessForEach : public testing::EmptyTestEventListener
{
public:
    ProcessForEach(int count, char** arguments) : arguments(arguments, arguments + count) {}

private:
    void OnTestIterationStart(const testing::UnitTest& tests, int) override
    {
        count = tests.test_to_run_count();
        if (count < 2) return;
        ::unsetenv("GTEST_TOTAL_SHARDS"); // they are chosen already
        for (int i = 0; i < tests.total_test_suite_count(); ++i)
            for (int j = 0; j < tests.GetTestSuite(i)->total_test_count(); ++j)
            {
                const auto* test = tests.GetTestSuite(i)->GetTestInfo(j);
                if (!test->should_run()) continue;
                while (running.size() >= ProcessorCount()) AwaitOne();
                Begin(std::string(test->test_suite_name()) + "." + test->name());
            }
        while (!running.empty()) AwaitOne();
        Clear();
        std::printf("%d tests passed\n", passed);
        std::exit(failed ? 1 : 0);
    }

    void Begin(const std::string& name)
    {
        FILE* output = std::tmpfile();
        pid_t process = ::fork();
        if (process == 0)
        {
            ::dup2(::fileno(output), STDOUT_FILENO);
            ::dup2(::fileno(output), STDERR_FILENO);
            ::alarm(900); // seconds: it hangs
            arguments.push_back("--gtest_filter=" + name);
            std::vector<char*> own;
            for (std::string& argument : arguments) own.push_back(argument.data());
            own.push_back(nullptr);
            ::execv("/proc/self/exe", own.data());
            ::_exit(1);
        }
        running[process] = {name, output};
    }

    // In one line of a terminal, elsewhere every 15 seconds, as the build does.
    void ShowProgress()
    {
        using namespace std::chrono;
        const auto now = steady_clock::now();
        if (!isTerminal && now < shown + 15s) return;
        shown = now;
        Clear();
        std::printf("%3d%% tested%s", 100 * ended / count, isTerminal ? "" : "\n");
        std::fflush(stdout);
    }
    void Clear() const
    {
        if (isTerminal) std::printf("\r\033[K");
    }

    void AwaitOne()
    {
        int status = 0;
        auto one = running.extract(::wait(&status));
        std::filesystem::remove_all(FolderOf(one.key())); // of one that crashed
        const auto& [name, output] = one.mapped();
        std::string text(std::ftell(output), '\0');
        std::rewind(output);
        text.resize(std::fread(text.data(), 1, text.size(), output));
        std::fclose(output);

        if (status == 0)
            passed += text.find("[       OK ]") != text.npos; // or it was skipped
        else
        {
            ++failed;
            Clear();
            std::printf("%s%s", text.c_str(), WIFEXITED(status) ? "" : (name + " ended early.\n").c_str());
            std::fflush(stdout); // in a file it would be missing if the run is stopped
        }
        ++ended;
        ShowProgress();
    }

    struct Running
    {
        std::string name;
        FILE* output;
    };
    std::map<pid_t, Running> running;
    std::vector<std::string> arguments;
    int count = 0, ended = 0, passed = 0, failed = 0;
    const bool isTerminal = ::isatty(STDOUT_FILENO);
    std::chrono::steady_clock::time_point shown = std::chrono::steady_clock::now();
};

// Gives each test an empty data folder with fresh preferences, so that none reads what another or a player
// has stored, and the same device.
class FreshData : public testing::EmptyTestEventListener
{
    void OnTestStart(const testing::TestInfo&) override
    {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        std::filesystem::permissions(folder, std::filesystem::perms::all); // some games run as another user
        ::setenv("TMPDIR", folder.c_str(), true);
        engine::files::SetDataFolder(folder / "data");
        engine::preferences::Open(folder / "data/preferences.db");
        engine::net::SetOnline(false);
        engine::screen::SetSize(1280, 720);
    }
    void OnTestEnd(const testing::TestInfo&) override
    {
        engine::preferences::Close();
        std::filesystem::remove_all(folder);
    }

    const std::filesystem::path folder = FolderOf(::getpid());
};
}

int main(int argc, char** argv)
{
    setenv("ALSOFT_DRIVERS", "null", true); // no test is heard
    auto* processes = new ProcessForEach(argc, argv);
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(processes);
    testing::UnitTest::GetInstance()->listeners().Append(new FreshData);
    return RUN_ALL_TESTS();
}
