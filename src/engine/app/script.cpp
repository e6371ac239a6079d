#include "engine/app/script.h"

#include "engine/app/screen.h"
#include "engine/core/object.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"

#include <SDL_keyboard.h>
#include <fstream>
#include <regex>

namespace engine
{

struct Script::Verb
{
    std::regex line;
    Routine (*run)(Words words); // what the brackets of the line have caught
};

namespace
{

using Words = std::vector<std::string>;

constexpr float Patience = 20; // seconds that an element may take to show
constexpr float Tap = 0.1f;    // seconds that a finger or a key stays down

float Number(const std::string& word, float otherwise) { return word.empty() ? otherwise : std::stof(word); }

std::string KeyName(const std::string& word)
{
    std::string name = SDL_GetKeyName(SDL_GetKeyFromName(word.c_str()));
    if (name.empty()) throw std::runtime_error("no key is called \"" + word + "\"");
    return name;
}

Routine Wait(Words words) { co_await RealSeconds(std::stof(words[0])); }

Routine WaitFor(Words words)
{
    const double latest = time::RealNow() + Number(words[1], Patience);
    while (!FindObject(words[0]))
    {
        if (time::RealNow() > latest) throw std::runtime_error("no \"" + words[0] + "\" shows");
        co_await NextFrame();
    }
}

Routine HoldKey(Words words)
{
    input::SendKey(KeyName(words[0]), true);
    co_return;
}

Routine ReleaseKey(Words words)
{
    input::SendKey(KeyName(words[0]), false);
    co_return;
}

Routine PressKey(Words words)
{
    co_await HoldKey(words);
    co_await RealSeconds(Number(words[1], Tap));
    co_await ReleaseKey(words);
}

Routine Picture(Words words) { return TakePicture(words[0]); }

}

const std::vector<Script::Verb>& Script::Verbs()
{
    static const std::string number = R"((\d+(?:\.\d+)?))";
    static const std::vector<Verb> verbs = {
        {std::regex("wait " + number), Wait},
        {std::regex("wait for (.+?)(?: within " + number + ")?"), WaitFor},
        {std::regex("press key (.+?)(?: for " + number + ")?"), PressKey},
        {std::regex("hold key (.+)"), HoldKey},
        {std::regex("release key (.+)"), ReleaseKey},
        {std::regex("picture (.+)"), Picture},
    };
    return verbs;
}

Script Script::Read(const std::filesystem::path& file)
{
    std::ifstream stream(file);
    if (!stream) throw std::invalid_argument("there is no script " + file.string());
    Script script;
    std::string wrong;
    int number = 0;
    for (std::string line; std::getline(stream, line);)
    {
        const std::string place = fmt::format("{}:{}", file.string(), ++number);
        static const std::regex blank(R"(^\s+|\s*(#.*)?$)");
        line = std::regex_replace(line, blank, "");
        if (line.empty()) continue;
        std::smatch found;
        auto verb = std::ranges::find_if(Verbs(), [&](const Verb& v) { return std::regex_match(line, found, v.line); });
        if (verb == Verbs().end())
            wrong += fmt::format("{}{}: \"{}\" is no action", wrong.empty() ? "" : "\n", place, line);
        else
            script.actions.push_back({place, &*verb, Words(found.begin() + 1, found.end())});
    }
    if (!wrong.empty()) throw std::invalid_argument(wrong);
    return script;
}

Routine Script::Run() const
{
    for (const Action& action : actions)
    {
        try
        {
            co_await action.verb->run(action.words);
        }
        catch (const std::exception& error)
        {
            throw std::runtime_error(fmt::format("{}: {}", action.place, error.what()));
        }
    }
}

Routine TakePicture(std::filesystem::path file)
{
    // Drawing off screen costs time, so a run without a window draws only what it saves.
    const bool alone = !render::IsOpen();
    if (alone && !render::OpenOffscreen(screen::Width(), screen::Height()))
        throw std::runtime_error("this machine draws no pictures");
    co_await EndOfFrame();
    const bool saved = render::SaveShot(file);
    if (alone) render::Close();
    if (!saved) throw std::runtime_error("the picture " + file.string() + " can't be saved");
}

}
