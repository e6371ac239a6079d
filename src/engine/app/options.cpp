#include "engine/app/options.h"

#include <charconv>
#include <fmt/format.h>
#include <functional>
#include <stdexcept>

namespace engine
{

namespace
{

struct Option
{
    std::string_view name, value, help;
    std::function<void(Options&, const std::string&)> read;
};

template <class T>
T Number(std::string_view text, T lowest)
{
    T number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number < lowest)
        throw std::invalid_argument(fmt::format("\"{}\" is not a number from {}", text, lowest));
    return number;
}

void ReadSize(Options& options, const std::string& text)
{
    size_t cross = text.find('x');
    if (cross == std::string::npos) throw std::invalid_argument("a size looks like 1280x720");
    options.width = Number(text.substr(0, cross), 16);
    options.height = Number(text.substr(cross + 1), 16);
    options.isSized = true;
}

const std::vector<Option>& All()
{
    using Text = const std::string&;
    static const std::vector<Option> all = {
        {"--scene", "NAME", "begin in this scene", [](Options& o, Text v) { o.scene = v; }},
        {"--size", "WxH", "size of the picture in pixels; without it the window opens as it was closed", ReadSize},
        {"--language", "NAME", "language of the device, as German or de_DE; one chosen in the settings wins",
         [](Options& o, Text v) { o.language = v; }},
        {"--data", "FOLDER", "keep saves and downloads there", [](Options& o, Text v) { o.data = v; }},
        {"--seconds", "N", "end after so many seconds, counted from the end of a script",
         [](Options& o, Text v) { o.seconds = Number(v, 0.0f); }},
        {"--shot", "FILE.png", "save a picture at the end", [](Options& o, Text v) { o.shot = v; }},
        {"--script", "FILE", "let a script play, and end with it", [](Options& o, Text v) { o.script = v; }},
        {"--seed", "N", "the same chance in every run", [](Options& o, Text v) { o.seed = Number<uint64_t>(v, 0); }},
        {"--headless", "", "no window, no sound and no waiting; begins without saves unless --data gives some",
         [](Options& o, Text) { o.headless = true; }},
        {"--developer", "", "developers' keys and shortcuts", [](Options& o, Text) { o.developer = true; }},
        {"--show", "triggers", "draw zones and other colliders, with their names",
         [](Options& o, Text v) {
             if (v != "triggers") throw std::invalid_argument("only triggers can be shown");
             o.showsColliders = true;
         }},
        {"--check", "", "read all data and name what is wrong with it", [](Options& o, Text) { o.check = true; }},
        {"--classes", "[NAME]", "what scenes may set and call of a class, or of all",
         [](Options& o, Text v) { o.classes = v; }},
        {"--help", "", "this text", [](Options& o, Text) { o.help = true; }},
    };
    return all;
}

}

Options Options::Read(const std::vector<std::string>& arguments)
{
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i)
    {
        auto option = std::ranges::find(All(), arguments[i], &Option::name);
        if (option == All().end()) throw std::invalid_argument("there is no option " + arguments[i]);
        const bool isGiven = i + 1 < arguments.size() && !arguments[i + 1].starts_with("--");
        const bool isTaken = option->value.starts_with('[') ? isGiven : !option->value.empty();
        if (isTaken && ++i == arguments.size())
            throw std::invalid_argument(fmt::format("{} needs {}", option->name, option->value));
        try
        {
            option->read(options, isTaken ? arguments[i] : "");
        }
        catch (const std::invalid_argument& error)
        {
            throw std::invalid_argument(fmt::format("{}: {}", option->name, error.what()));
        }
    }
    if (options.EndsItself() && options.script.empty() && options.seconds == 0) options.seconds = 1;
    return options;
}

std::string Options::Help()
{
    std::string text;
    for (const Option& option : All())
        text += fmt::format("  {:20} {}\n", fmt::format("{} {}", option.name, option.value), option.help);
    return text;
}

}
