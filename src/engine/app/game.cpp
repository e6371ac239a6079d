#include "engine/app/game.h"

#include "engine/app/app.h"
#include "engine/app/class_use.h"
#include "engine/app/collider_view.h"
#include "engine/app/frame_pacing.h"
#include "engine/app/locale.h"
#include "engine/app/options.h"
#include "engine/app/screen.h"
#include "engine/app/script.h"
#include "engine/app/window.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/runtime_access.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"

#include <SDL.h>
#include <random>
#include <thread>
#include <unistd.h>

namespace engine
{

namespace
{

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr float HeadlessFrame = 1.0f / 60;

// For a run that shall find no saves and leave none.
struct TemporaryFolder
{
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / fmt::format("driving-school-{}", getpid());
    TemporaryFolder() { std::filesystem::remove_all(path); } // one that was killed may have left it
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
};

void CheckScene(const std::string& scene)
{
    if (scenes::Exists(scene)) return;
    std::string text = "there is no scene \"" + scene + "\". These can be chosen:";
    for (const std::string& name : scenes::Names()) text += "\n  " + name;
    throw std::invalid_argument(text);
}

std::string DescribeClasses(const std::string& wanted)
{
    std::string text;
    const std::set<std::string> used = ClassesInUse();
    for (const std::string& name : classes::Names())
    {
        if (!wanted.empty() && name != wanted) continue;
        const ClassInfo& info = *classes::Find(name);
        if (!used.contains(name)) text += fmt::format("(unused, {})\n", WhyUnused(info));
        text += info.Describe() + "\n";
    }
    if (text.empty())
        throw std::invalid_argument("there is no class \"" + wanted + "\"" +
                                    text::DidYouMean(text::Nearest(wanted, classes::Names())));
    return text;
}

void SetLocale(const Options& options)
{
    if (!options.language.empty() && !locale::Set(options.language))
        throw std::invalid_argument("--language: \"" + options.language + "\" is not known");
    if (!options.language.empty() || options.headless) return;
    if (SDL_Locale* preferred = SDL_GetPreferredLocales())
    {
        const char* country = preferred->country;
        locale::Set(country ? fmt::format("{}_{}", preferred->language, country) : preferred->language);
        SDL_free(preferred);
    }
}

Routine Attempt(Routine step, bool& failed)
{
    try
    {
        co_await std::move(step);
    }
    catch (const std::exception& error)
    {
        failed = true;
        fmt::print(stderr, "{}\n", error.what());
    }
}

// Names all that is wrong with the authored data. False where anything is.
bool Check(const Game& game)
{
    const TemporaryFolder noSaves;
    files::SetDataFolder(noSaves.path);
    Runtime runtime;
    time::SetManual(true);
    const std::vector<std::string> mistakes = game.findMistakes();
    for (const std::string& mistake : mistakes) fmt::print("{}\n", mistake);
    fmt::print("{}\n",
               mistakes.empty() ? "Nothing is wrong with the data." : fmt::format("{} mistakes", mistakes.size()));
    return mistakes.empty();
}

// What a run does by itself: its script, a while of play, a picture at the end.
Routine Play(const Script& script, const Options& options, bool& failed)
{
    co_await Attempt(script.Run(), failed);
    co_await RealSeconds(options.seconds);
    if (!options.shot.empty()) co_await Attempt(TakePicture(options.shot), failed);
    Runtime::Get().Quit();
}

// Whoever has started it by its icon sees no terminal.
[[noreturn]] void Refuse(const Game& game, const std::string& why)
{
    files::UnlockDataFolder(); // the message may stay there for long
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, game.title.c_str(), why.c_str(), nullptr);
    throw std::runtime_error(why);
}

std::unique_ptr<Window> OpenWindow(const Game& game, const Options& options)
{
    const bool isPlayers = !options.isSized && !options.EndsItself();
    std::unique_ptr<Window> window;
    try
    {
        window = Window::Open(game.title, options.width, options.height,
                              isPlayers ? files::DataFolder() / "window.txt" : std::filesystem::path());
    }
    catch (const std::runtime_error& lack)
    {
        if (!options.EndsItself()) Refuse(game, lack.what()); // nobody would see it, or could end it
        fmt::print(stderr, "{} The game draws off screen.\n", lack.what());
        render::OpenOffscreen(options.width, options.height);
    }
    if (!render::IsOpen()) throw std::runtime_error("this machine offers no OpenGL 3.3");
    return window;
}

void RunFrames(Runtime& runtime, Window* window)
{
    constexpr int BehindOthers = 10; // frames a second are enough
    bool wasInFront = false;         // some displays never tell
    auto last = Clock::now();
    FramePacing pacing;
    while (!runtime.HasQuit())
    {
        if (window && window->HandleEvents()) last = Clock::now();
        const auto now = Clock::now();
        runtime.Frame(pacing.Frame(std::chrono::duration<float>(now - last).count()));
        last = now;
        // Where the display sets the pace, waiting to the very end would now and then miss a picture.
        const auto early = SDL_GL_GetSwapInterval() != 0 ? 1ms : 0ms;
        const bool isInFront = SDL_GetKeyboardFocus() != nullptr;
        wasInFront |= isInFront;
        const int rate = wasInFront && !isInFront ? std::min(BehindOthers, app::FrameRate()) : app::FrameRate();
        std::this_thread::sleep_until(now + 1000000000ns / rate - early);
    }
    if (window) window->Close();
    runtime.SetPaused(true); // silent, and saved
}

// To give up a city that is being read and to free the rest takes seconds, in which the player may want to start again. On a
// busy machine the graphics driver's threads keep even an ended process alive for as long.
[[noreturn]] void EndAtOnce()
{
    RuntimeAccess::EndScenes();
    preferences::Close();
    files::UnlockDataFolder();
    std::fflush(nullptr);
    std::_Exit(0);
}

// False when its script could not be played to the end.
bool Play(const Game& game, const Options& options, const Script& script)
{
    std::optional<TemporaryFolder> noSaves;
    if (!options.data.empty())
        files::SetDataFolder(options.data);
    else if (options.headless)
        files::SetDataFolder(noSaves.emplace().path);
    if (!files::LockDataFolder(options.headless ? 0s : 3s)) // one that was just closed may still save
    {
        const std::string text = fmt::format("{} runs already.", game.title);
        if (!options.headless) Refuse(game, text);
        throw std::runtime_error(text);
    }
    log::KeepErrors(files::DataFolder() / "errors.txt"); // the game may switch the log off
    app::SetDevelopmentEditor(options.developer);
    random::Seed(options.seed ? *options.seed : options.headless ? 1 : std::random_device()());

    screen::SetSize(options.width, options.height);
    std::unique_ptr<Window> window = options.headless ? nullptr : OpenWindow(game, options);
    Runtime runtime;
    time::SetManual(options.headless);
    bool failed = false;
    if (options.showsColliders) runtime.sceneLoaded.Add(&ColliderView::Open);
    scenes::Load(options.scene);
    if (options.EndsItself()) Detach(Play(script, options, failed));
    if (!options.headless)
    {
        RunFrames(runtime, window.get());
        if (!options.EndsItself()) EndAtOnce();
    }
    else
    {
        time::SetDate(time::Date()); // from here on it follows the clock that is set by hand
        while (!runtime.HasQuit()) runtime.Frame(HeadlessFrame);
    }
    return !failed;
}

}

int Run(const Game& game, int argc, char** argv)
{
    Options options;
    Script script;
    try
    {
        options = Options::Read({argv + 1, argv + argc});
        if (options.help)
        {
            fmt::print("{}\n\n{}", game.title, Options::Help());
            return 0;
        }
        if (options.classes)
        {
            fmt::print("{}", DescribeClasses(*options.classes));
            return 0;
        }
        if (options.scene.empty()) options.scene = game.firstScene;
        CheckScene(options.scene);
        SetLocale(options);
        if (!options.script.empty()) script = Script::Read(options.script);
    }
    catch (const std::invalid_argument& error)
    {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
    try
    {
        return (options.check ? Check(game) : Play(game, options, script)) ? 0 : 1;
    }
    catch (const std::exception& error)
    {
        log::SetEnabled(true); // the game may have switched it off
        log::Error("the game ended: {}", error.what());
        return 1;
    }
}

}
