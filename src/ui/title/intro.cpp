#include "ui/title/intro.h"

#include "core/once.h"
#include "core/services/date_master.h"
#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/runtime.h"
#include "engine/core/scene.h"
#include "engine/net/http.h"
#include "engine/storage/save_state.h"
#include "framework/game/game_manager.h"
#include "framework/items/world.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/pass/entry_pass.h"
#include "platform/settings.h"
#include "platform/system_dialogs.h"
#include "services/ad_helper.h"
#include "services/adjust_event_handler.h"
#include "services/firebase_helper.h"
#include "services/game_services_helper.h"
#include "services/gdpr_popup.h"
#include "ui/audio/audio_manager.h"

SCENE_FIELDS(Intro, exitGamePanel, isDelay, DelayDuration)
SCENE_OPERATIONS(Intro, TapToContinue, ExitGameYes, ExitGameNo, UpdatePopUpArray, BackKey, StaticExitAd, JustContinue,
                 ContinueGame)

using namespace KRVGameConstants;

namespace
{
constexpr const char* SeenBefore = "FTUE_Intro";

void PlayMusic()
{
    const auto audio = AudioManager::Instance();
    const auto game = GameManager::Instance();
    if (!audio || audio->BGAudio.size() < 2 || !game || !game->BackGroundAudioSource) return;
    game->BackGroundAudioSource->clip = audio->BGAudio[random::Int(0, static_cast<int>(audio->BGAudio.size()) - 1)];
    game->BackGroundAudioSource->Play();
}

// A chapter that was never unlocked nor locked is as its world begins.
void UnlockChapters()
{
    const auto game = GameManager::Instance();
    if (!game || !game->Worlds) return;
    for (ChapterMode chapter : {ChapterMode::Career, ChapterMode::FreeDrive, ChapterMode::Challenge})
    {
        World* world = game->Worlds->GetItem(static_cast<int>(chapter) + 1);
        if (!world) continue;
        const Stored<bool> isUnlocked = IsChapterUnlocked(chapter);
        world->IsUnlocked = isUnlocked.IsSet() ? isUnlocked.Get() : world->StartUnlocked;
        KRVFirebaseHelper::UserProperty("unlock_" + std::string(EnumName(chapter)), world->IsUnlocked ? "1" : "0");
    }
}

std::string Said(std::string_view key) { return GlobalLocalisation::GetTextOrKey(key); }

// A damaged save was read. If the game is closed before the answer, it is told again the next time.
void TellOfRescue()
{
    if (!preferences::Has(preferences::WereBroken)) return;
    platform::SystemDialogs().ShowAlert(Said("SaveRescued.Title"), Said("SaveRescued.Message"), {Said("Button.Ok")},
                                        [](int) {
                                            preferences::Delete(preferences::WereBroken);
                                            preferences::Save();
                                        });
}
}

void Intro::OnStart()
{
    TellOfRescue();
    PlayMusic();
    UnlockChapters();
    ScoreManager::ShowBalances();
    entry_pass::ReadPrices(); // the store and passengers tell of the wait before its own screen does
    if (!PreviousScene.starts_with("Main_Menu")) entry_pass::StartTimer(); // whoever looks in again has waited already
    if (!WasOnce(SeenBefore))
    {
        AnalyticsEvent("ftue").With("display_intro_screen", "shown").Send();
        AnalyticsEvent("display_ftue_intro_screen").With("shown", "shown").Send();
        AdjustEventHandler::TrackEvent("ftue_intro_screen");
    }
    GoOnLater();
    if (!GameServicesHelper::isAuthenticated() && !HasBeenAskedToLogin_android)
    {
        HasBeenAskedToLogin_android = true;
        if (net::IsOnline()) GameServicesHelper::authenticate();
    }
}

void Intro::GoOnLater()
{
    if (isDelay) CallLater("JustContinue", DelayDuration);
}

void Intro::JustContinue()
{
    CancelCall("JustContinue");
    if (Once(SeenBefore)) AnalyticsEvent("display_ftue_intro_screen").With("shown", "tap").Send();
    KRVAdHelper::Instance()->GDPRPopupFlow([self = Ref<Intro>(this)] {
        if (self) self->ContinueGame();
    });
}

void Intro::ContinueGame() { scenes::Load(Main_Menu()); }

void Intro::TapToContinue()
{
    AnalyticsEvent("install_day").With("day_count", std::to_string(DateMaster::Instance()->returnDays())).Send();
    JustContinue();
}

// Only once the player knows the screen.
void Intro::BackKey()
{
    if (!WasOnce(SeenBefore) || ShowKRVGDPRPopup::IsShown()) return;
    if (exitGamePanel->IsActive()) return ExitGameNo();
    exitGamePanel->SetActive(true);
    CancelCall("JustContinue");
}

void Intro::ExitGameNo()
{
    exitGamePanel->SetActive(false);
    GoOnLater();
}

void Intro::ExitGameYes() { Runtime::Get().Quit(); }

void Intro::UpdatePopUpArray()
{
    std::vector<bool> shown = isCarUnlockPopUpShown.Get();
    shown.resize(100);
    isCarUnlockPopUpShown = shown;
}

void Intro::StaticExitAd()
{
    if (net::IsOnline())
        app::OpenWebPage(platform::Settings().storePage);
    else
        ShowOfflineAlert();
}
