#include "ui/popups/show_update_popup.h"

#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "engine/app/app.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(ShowUpdatePopUp, message)
SCENE_OPERATIONS(ShowUpdatePopUp, ShowPopUp)

using namespace KRVGameConstants;

namespace
{
void TellUpdate(const char* action) { AnalyticsEvent("update_game_popup").With("action", action).Send(); }
}

void ShowUpdatePopUp::OnStart()
{
    popup = Get<DialogInstance>();
    if (MainMenuState != MENUSTATE::Shop_Menu) ShowPopUp();
}

// Without a page there is nothing to lead to.
void ShowUpdatePopUp::ShowPopUp()
{
    if (!popup || RateUsLink().empty() || ApplicationVersion() >= LatestAppVersion || TimesUpdatePopupShown != 0)
        return;
    TimesUpdatePopupShown = TimesUpdatePopupShown + 1;
    popup->Show({.Text = message.GetValue(),
                 .DoneCallback = {this, &ShowUpdatePopUp::Answered},
                 .Buttons = DialogButtonsType::Custom,
                 .DestroyOnClose = false});
    TellUpdate("shown");
}

void ShowUpdatePopUp::Answered(DialogInstance& dialog)
{
    if (dialog.DialogResult == DialogResultType::Cancel) return TellUpdate("later");
    if (dialog.DialogResult != DialogResultType::Ok) return;
    TellUpdate("update");
    app::OpenWebPage(RateUsLink());
}
