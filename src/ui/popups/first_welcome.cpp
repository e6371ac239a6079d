#include "ui/popups/first_welcome.h"

#include "core/state/cars.h"
#include "economy/score_manager.h"
#include "engine/core/field_types.h"
#include "framework/dialogs/dialog_manager.h"
#include "services/firebase_helper.h"
#include "services/gdpr_popup.h"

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
        .With("item_name", KRVGameConstants::DefaultCar);
    return event;
}

[[maybe_unused]] const bool welcomes = (ShowKRVGDPRPopup::ShowFTUE = FTUEDownloadUIHandler::ShowFTUE, true);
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
    dialog->Show({.Text = GlobalLocalisation::GetTextOrKey("WelcomeBonus.Text"),
                  .DoneCallback = {welcome, &FTUEDownloadUIHandler::LetsPlay}});
    WelcomeEvent().With("action", "shown").Send();
    return true;
}

void FTUEDownloadUIHandler::LetsPlay(DialogInstance&)
{
    WelcomeEvent().With("button_name", "letsplay").With("action", "tap").Send();
    ShowKRVGDPRPopup::BeginGame();
}
