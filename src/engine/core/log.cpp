/*
 * Routes log lines to the error file, to the followers, and then either to the newest capture or
 * to standard error. Write does this under one mutex, and followers and captures sign on and off
 * under the same one, so worker threads never meet a half-changed list. The mutex isn't recursive:
 * nothing that runs inside Write, such as Keep or Trace, may log.
 */
#include "engine/core/log.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <ctime>
#include <execinfo.h>
#include <fstream>
#include <iomanip>
#include <mutex>

namespace engine::log
{

namespace
{
std::atomic<bool> enabled = true;
std::atomic<Level> lowest = Level::Info;
Capture* capture = nullptr;
std::vector<Follower*> followers;
std::filesystem::path errorFile;
std::ofstream errors; // opened by the first one
std::mutex guard;     // worker threads log too

const char* Tag(Level level)
{
    switch (level)
    {
    case Level::Debug: return "debug: ";
    case Level::Info: return "";
    case Level::Warning: return "warning: ";
    case Level::Error: return "error: ";
    }
    return "";
}

void Keep(const std::string& error)
{
    constexpr uintmax_t Most = 256 * 1024;
    const std::time_t now = std::time(nullptr);
    if (!errors.is_open())
    {
        std::error_code none;
        const uintmax_t size = std::filesystem::file_size(errorFile, none);
        // A file that can't be measured, such as one that doesn't exist yet, begins anew, as does
        // one of 256 KiB or more. The size counts only on opening, so one run may grow it past
        // that.
        errors.open(errorFile, !none && size < Most ? std::ios::app : std::ios::trunc);
    }
    errors << std::put_time(std::localtime(&now), "%F %T ") << error << std::endl; // the next may end the game
}
}

// "game(+0x12ab) game(+0x34cd)", from the one that logged on.
static std::string Trace()
{
    // backtrace lists the innermost call first, so the first two are Trace and Write.
    constexpr int Most = 24, Own = 2;
    void* calls[Most];
    const int count = backtrace(calls, Most);
    char** names = backtrace_symbols(calls, count);
    std::string trace;
    for (int i = Own; names && i < count; ++i)
    {
        const std::string_view name = names[i];
        const size_t end = name.find(" ["), start = name.rfind('/', end) + 1;
        // "/opt/game(+0x12ab) [...]" has end 18 and start 5, which leaves "game(+0x12ab)". Without
        // a slash rfind gives npos, and adding 1 wraps it to 0.
        trace += (i > Own ? " " : "") + std::string(name.substr(start, end - start));
    }
    std::free(names);
    return trace;
}

void Write(Level level, std::string text)
{
    std::lock_guard lock(guard);
    if (level == Level::Error && !errorFile.empty()) Keep(text);
    const bool isShown = enabled && level >= lowest;
    if (isShown && !followers.empty())
    {
        const std::string trace = level == Level::Error ? Trace() : "";
        for (Follower* follower : followers) follower->lines.push_back({level, text, trace});
    }
    // A capture takes the line whatever isShown says, Debug ones too. It comes last because it
    // moves the text away.
    if (capture)
        capture->lines.push_back({level, std::move(text), ""});
    else if (isShown)
        std::fprintf(stderr, "%s%s\n", Tag(level), text.c_str());
}

void SetEnabled(bool value) { enabled = value; }
void KeepErrors(std::filesystem::path file)
{
    std::lock_guard lock(guard);
    // Once closed, the stream is opened by the next error, under the new name.
    errors.close();
    errorFile = std::move(file);
}
void SetLowest(Level level) { lowest = level; }
bool IsEnabled() { return enabled; }

Follower::Follower()
{
    std::lock_guard lock(guard);
    followers.push_back(this);
}

Follower::~Follower()
{
    std::lock_guard lock(guard);
    std::erase(followers, this);
}

std::vector<Line> Follower::Take()
{
    std::lock_guard lock(guard);
    return std::exchange(lines, {});
}

Capture::Capture()
{
    std::lock_guard lock(guard);
    // Captures nest like a stack, so they must go in the reverse order of their making.
    previous = capture;
    capture = this;
}

Capture::~Capture()
{
    std::lock_guard lock(guard);
    capture = previous;
}

std::vector<Line> Capture::Lines() const
{
    std::lock_guard lock(guard);
    return lines;
}

bool Capture::Contains(std::string_view part) const
{
    std::lock_guard lock(guard);
    return std::ranges::any_of(lines, [&](const Line& l) { return l.text.find(part) != std::string::npos; });
}

int Capture::Count(Level level) const
{
    std::lock_guard lock(guard);
    return std::ranges::count(lines, level, &Line::level);
}

}
