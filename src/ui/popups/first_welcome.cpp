#include "ui/popups/first_welcome.h"

#include "core/once.h"
#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "framework/dialogs/dialog_manager.h"
#include "levels/level_data_manager.h"
#include "services/firebase_helper.h"
#include "services/gdpr_popup.h"

using namespace KRVGameConstants;

SCENE_FIELDS(FTUEDownloadUIHandler, coinCountText, bpCountText, keysCountText)
SCENE_NEEDS(FTUEDownloadUIHandler, coinCountText, bpCountText, keysCountText)

namespace
{
AnalyticsEvent WelcomeEvent()
{
    AnalyticsEvent event("display_welcome_bonus");
    event.With("count_coins", ScoreManager::GetCoinBalance())
        .With("count_bps", ScoreManager::GetBluePrintsBalance())
        .With("count_keys", ScoreManager::GetKeysBalance())
        .With("item_name", DefaultCar);
    return event;
}

void BeginGame()
{
    AnalyticsEvent("instructor").With("select", SelectedInstructorGroup.Get()).With("source", "ftue").Send();
    if (!scenes::Exists("Level_1") || !Once("FTUE_LevelSelect")) return void(scenes::Load(Main_Menu()));
    MainMenuState = MENUSTATE::Campus_Menu;
    AnalyticsEvent("ftue_select_chapter")
        .With("content_name", ChapterPlayed())
        .With("chapter_state", "unlocked")
        .Send();
    levels::Load(1, ChapterMode::Career); // whichever one an older save has selected
    KRVFirebaseHelper::LogFireBaseEvent("ftue", "display_level_select", "shown");
}

void WelcomeOrBegin()
{
    if (!isNewUser || !FTUEDownloadUIHandler::ShowFTUE()) BeginGame();
}
[[maybe_unused]] const bool leadsOn = (ShowKRVGDPRPopup::agreed = WelcomeOrBegin, true);
}

bool FTUEDownloadUIHandler::ShowFTUE()
{
    if (ScoreManager::GetCoinBalance() <= 0) return false;
    DialogInstance* dialog = DialogManager::Create("WelcomeBonus");
    auto* welcome = dialog ? dialog->Get<FTUEDownloadUIHandler>() : nullptr;
    if (!welcome) return false;
    welcome->coinCountText->SetText(std::to_string(ScoreManager::GetCoinBalance()));
    welcome->bpCountText->SetText(std::to_string(ScoreManager::GetBluePrintsBalance()));
    welcome->keysCountText->SetText(std::to_string(ScoreManager::GetKeysBalance()));
    dialog->Show({.TextKey = "WelcomeBonus.Text", .DoneCallback = {welcome, &FTUEDownloadUIHandler::LetsPlay}});
    WelcomeEvent().With("action", "shown").Send();
    return true;
}

void FTUEDownloadUIHandler::LetsPlay(DialogInstance&)
{
    WelcomeEvent().With("button_name", "letsplay").With("action", "tap").Send();
    BeginGame();
}
