// The game's log. Lines go to standard error; the game may switch the log off once it has started. Errors are
// kept in a file all the same.
#pragma once

#include <filesystem>
#include <fmt/format.h>
#include <string>
#include <string_view>
#include <vector>

namespace engine::log
{

enum class Level { Debug, Info, Warning, Error };

void Write(Level level, std::string text);
// Debug lines are left out unless asked for. Off silences every level.
void SetEnabled(bool enabled);
void SetLowest(Level level);
// Errors are added to this file too, also those of a log that is switched off. It begins anew when it has grown long.
void KeepErrors(std::filesystem::path file);
bool IsEnabled();

template <class... Args>
void Debug(fmt::format_string<Args...> text, Args&&... args)
{
    Write(Level::Debug, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void Info(fmt::format_string<Args...> text, Args&&... args)
{
    Write(Level::Info, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void Warning(fmt::format_string<Args...> text, Args&&... args)
{
    Write(Level::Warning, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void Error(fmt::format_string<Args...> text, Args&&... args)
{
    Write(Level::Error, fmt::format(text, std::forward<Args>(args)...));
}

struct Line
{
    Level level;
    std::string text;
    std::string trace; // of an error, for followers: the calls that led to it, as addr2line reads them
};

// Collects what the log prints, to show or to file it.
class Follower
{
public:
    Follower();
    ~Follower();
    Follower(const Follower&) = delete;
    Follower& operator=(const Follower&) = delete;

    std::vector<Line> Take(); // since the last time

private:
    friend void Write(Level, std::string);
    std::vector<Line> lines;
};

// While one lives, lines are kept in it instead of being printed; also those of a log that is switched off.
class Capture
{
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;

    using Line = log::Line;
    std::vector<Line> Lines() const;
    bool Contains(std::string_view part) const;
    int Count(Level level) const;

private:
    friend void Write(Level, std::string);
    std::vector<Line> lines;
    Capture* previous;
};

}
