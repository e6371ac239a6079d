/*
 * Covers the time in which scenes load. LoadingCover takes itself away when nothing is loading,
 * and Loading shows its children for the length of one load. LoadingTips first fills its bar frame
 * by frame and only then adds the level, so the bar does not measure the load. LoadingScene keeps
 * the last log message and stays across scenes.
 */
#include "older/loading/loading.h"

#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/scene_requests.h"
#include "engine/core/time.h"
#include "levels/select_world.h"

SCENE_FIELDS(LoadingCover, gone)
SCENE_FIELDS(Loading, loadingPercent)
SCENE_OPERATIONS(Loading, LoadLevelWithPercentage)
SCENE_FIELDS(LoadingTips, bar, percentage, t)
SCENE_NEEDS(LoadingTips, bar, percentage)
SCENE_OPERATIONS(LoadingTips, Creep)
SCENE_FIELDS(LoadingScene, output, stack)
SCENE_OPERATIONS(LoadingScene, TakeUserToTheChapterSelect, Destruct)
SCENE_FIELDS(Preloader)

void LoadingCover::OnFrame()
{
    constexpr float Patience = 0.4f; // seconds; a button loads a moment after it was pressed
    // A load sets the count back to 0, so only an unbroken stretch without one uses up the
    // patience. Real time keeps it counting while the game's time is held.
    idle = scenes::AreComing() ? 0 : idle + time::RealDelta();
    // With fewer than two scenes there is nothing under the cover, so it stays.
    if (idle <= Patience || scenes::All().size() < 2) return;
    gone();
    scenes::Unload(Owner().Scene()->name);
}

// ---- Loading

void Loading::LoadLevelWithPercentage(const std::string& level) { StartRoutine(Load(level)); }

// Takes the name by value, because the routine goes on after the caller's string may be gone.
Routine Loading::Load(std::string level)
{
    ShowChildren(true);
    const auto load = scenes::LoadInBackground({level}).front();
    if (loadingPercent) loadingPercent->SetText(static_cast<int>(load->Progress() * 100));
    co_await load->Ended();
    ShowChildren(false);
}

void Loading::ShowChildren(bool show) const
{
    for (Object* child : Owner().Children()) child->SetActive(show);
}

// ---- LoadingTips

void LoadingTips::OnFrame()
{
    if (!isAnimated) return;
    constexpr float Most = 0.8f, Step = 0.0006f, Enough = 0.75f;
    // t grows by a fixed step per frame, so the bar speeds up, and faster at a higher frame rate.
    // From an empty bar and t at 0, n frames add 0.00024 * n * (n - 1), which passes 0.75 at the
    // 57th.
    bar->fillAmount = Clamp01(bar->fillAmount + Most * Clamp01(t));
    t += Step;
    Write();
    if (bar->fillAmount <= Enough) return;
    // Ends the filling above, so the level is added only once; from here Creep moves the bar.
    isAnimated = false;
    CallEvery("Creep", 0, 0.6f);
    StartRoutine(LoadLevelForLoading(KRVGameConstants::LevelSceneToLoad));
}

void LoadingTips::Creep()
{
    constexpr float NearlyDone = 0.9f, Last = 0.98f;
    bar->fillAmount += random::Float(0, 0.1f);
    // From 0.86 a step of 0.05 gives 0.91, so the bar jumps to 0.98 and the repeated call ends.
    if (bar->fillAmount >= NearlyDone)
    {
        bar->fillAmount = Last;
        CancelCall("Creep");
    }
    Write();
}

Routine LoadingTips::LoadLevelForLoading(std::string levelScene)
{
    co_await Seconds(0.1f);
    // Counted before Add, which brings in a further scene.
    const bool isAlone = scenes::All().size() == 1; // else the screen before has brought the city
    const auto level = scenes::Add(levelScene);
    if (!isAlone) co_return;
    // SelectWorld is looked for only when the level's load has ended.
    co_await level->Ended();
    if (const auto* begun = FindComponent<SelectWorld>()) begun->BringCity();
}

void LoadingTips::Write() const { percentage->SetText(fmt::format("{}%", static_cast<int>(bar->fillAmount * 100))); }

// ---- LoadingScene

void LoadingScene::OnCreate() { KeepAcrossScenes(Owner()); }

void LoadingScene::TakeUserToTheChapterSelect(const std::string& answer)
{
    if (answer == "Not Now" || answer == "Reset") scenes::LoadInBackground({"ChapterSelect"});
}

void LoadingScene::HandleLog(const std::string& message, const std::string& stackTrace, const std::string&)
{
    output = message;
    stack = stackTrace;
}

void LoadingScene::Destruct() { Destroy(&Owner()); }

// To ask the engine for it would only fill the log.
void Preloader::OnStart()
{
    loadpre = std::make_shared<SceneLoad>();
    // Whoever looks at loadpre finds a load that failed, not a null pointer.
    loadpre->failed = true;
}
