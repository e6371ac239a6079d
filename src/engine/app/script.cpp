#include "engine/app/script.h"

#include "engine/app/screen.h"
#include "engine/core/object.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/ui/interface.h"

#include <SDL_keyboard.h>
#include <fstream>
#include <regex>

namespace engine
{

struct Script::Verb
{
    std::regex line;
    Routine (*run)(Words words, Hands& hands); // what the brackets of the line have caught
};

namespace
{

using Words = std::vector<std::string>;
using Hands = std::map<std::string, int>;

constexpr float Patience = 20; // seconds
constexpr float Tap = 0.1f;    // seconds that a finger or a key stays down

float Number(const std::string& word, float otherwise) { return word.empty() ? otherwise : std::stof(word); }

std::string KeyName(const std::string& word)
{
    std::string name = SDL_GetKeyName(SDL_GetKeyFromName(word.c_str()));
    if (name.empty()) throw std::runtime_error("no key is called \"" + word + "\"");
    return name;
}

// Until the obstacle is an empty text.
Routine WaitWhile(std::function<std::string()> obstacle, std::string patience)
{
    const double latest = time::RealNow() + Number(patience, Patience);
    for (std::string last; !(last = obstacle()).empty(); co_await NextFrame())
        if (time::RealNow() > latest) throw std::runtime_error(last);
}

// A player aims at what stands still: what has just appeared is not in its place yet.
Routine WaitUntilFree(std::string element)
{
    constexpr float Still = 4; // pixels in a frame
    return WaitWhile(
        [element, last = Vector2(-1000)]() mutable {
            std::string obstacle = ui::ObstacleTo(element);
            if (obstacle.empty())
            {
                const Vector2 point = *ui::FreePointOf(*FindObject(element));
                if (glm::distance(std::exchange(last, point), point) > Still) obstacle = "it does not stand still";
            }
            return obstacle.empty() ? "" : "\"" + element + "\" can't be pressed: " + obstacle;
        },
        "");
}

Routine Wait(Words words, Hands&) { co_await RealSeconds(std::stof(words[0])); }

Routine WaitFor(Words words, Hands&)
{
    return WaitWhile(
        [name = words[0]] {
            const Object* object = FindObject(name);
            if (!object) return "there is no \"" + name + "\"";
            return ui::IsShown(*object) ? "" : "\"" + name + "\" does not show";
        },
        words[1]);
}

Routine Expect(Words words, Hands&)
{
    return WaitWhile([text = words[0]] { return ui::Shows(text) ? "" : "no text says \"" + text + "\""; }, words[1]);
}

Routine Hold(Words words, Hands& hands)
{
    co_await WaitUntilFree(words[0]);
    hands[words[0]] = ui::Hold(words[0]);
}

Routine Release(Words words, Hands& hands)
{
    auto held = hands.find(words[0]);
    if (held == hands.end()) throw std::runtime_error("\"" + words[0] + "\" is not held");
    ui::Release(held->second);
    hands.erase(held);
    co_return;
}

Routine Press(Words words, Hands& hands)
{
    co_await Hold(words, hands);
    co_await RealSeconds(Number(words[1], Tap));
    co_await Release(words, hands);
}

Routine Drag(Words words, Hands&)
{
    co_await WaitUntilFree(words[0]);
    const Vector2 from = *ui::FreePointOf(*FindObject(words[0]));
    const Vector2 way(std::stof(words[1]), std::stof(words[2]));
    const int finger = ui::Touch(from);
    const double begin = time::RealNow();
    for (float share = 0; share < 1;)
    {
        co_await NextFrame();
        share = Clamp01(static_cast<float>(time::RealNow() - begin) / std::max(0.01f, Number(words[3], Tap)));
        ui::Drag(finger, from + way * share);
    }
    ui::Release(finger);
}

Routine HoldKey(Words words, Hands&)
{
    input::SendKey(KeyName(words[0]), true);
    co_return;
}

Routine ReleaseKey(Words words, Hands&)
{
    input::SendKey(KeyName(words[0]), false);
    co_return;
}

Routine PressKey(Words words, Hands& hands)
{
    co_await HoldKey(words, hands);
    co_await RealSeconds(Number(words[1], Tap));
    co_await ReleaseKey(words, hands);
}

Routine WriteText(Words words, Hands&)
{
    input::SendText(words[0]);
    co_return;
}

Routine Picture(Words words, Hands&) { return TakePicture(words[0]); }

}

const std::vector<Script::Verb>& Script::Verbs()
{
    static const std::string number = R"((-?\d+(?:\.\d+)?))";
    static const std::string within = "(?: within " + number + ")?", during = "(?: for " + number + ")?";
    static const std::vector<Verb> verbs = {
        {std::regex("wait " + number), Wait},
        {std::regex("wait for (.+?)" + within), WaitFor},
        {std::regex("expect (.+?)" + within), Expect},
        {std::regex("press key (.+?)" + during), PressKey},
        {std::regex("hold key (.+)"), HoldKey},
        {std::regex("release key (.+)"), ReleaseKey},
        {std::regex("press (.+?)" + during), Press},
        {std::regex("hold (.+)"), Hold},
        {std::regex("release (.+)"), Release},
        {std::regex("drag (.+?) by " + number + " " + number + during), Drag},
        {std::regex("write (.+)"), WriteText},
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
    Hands hands;
    for (const Action& action : actions)
    {
        try
        {
            co_await action.verb->run(action.words, hands);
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
    if (alone) render::Rest();
    if (!saved) throw std::runtime_error("the picture " + file.string() + " can't be saved");
}

}
