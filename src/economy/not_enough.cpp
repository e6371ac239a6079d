#include "economy/not_enough.h"

#include "core/open_screens.h"
#include "core/state/neighbours.h"
#include "core/state/run.h"
#include "engine/core/scene.h"
#include "framework/dialogs/dialog_manager.h"

using namespace KRVGameConstants;
using KRVFirebaseEventsManager::DisplayNotEnoughPopupEvent;

void ShowNotEnoughCurrencyPopUp(const Amount& price, KRVFirebaseEventsManager::NotEnough wish)
{
    const Currency& currency = *CurrencyOf(price.currency);
    wish.currency = currency.tab;
    wish.action = "shown";
    DisplayNotEnoughPopupEvent(wish);

    const auto answered = [wish](DialogInstance& dialog) mutable {
        if (dialog.DialogResult == DialogResultType::Yes) return neighbours.OpenStore(wish.currency);
        wish.action = "close";
        DisplayNotEnoughPopupEvent(wish);
    };
    const std::string name(EnumName(price.currency));
    const std::string missing = fmt::format("{}\u00a0<sprite={}>", price.count - currency.Balance(), currency.icon);
    DialogManager::Show(
        "NotEnoughCurrency",
        {.Title =
             GlobalLocalisation::FormatText("NotEnough.Title", {GlobalLocalisation::GetTextOrKey("Store." + name)}),
         .Text = GlobalLocalisation::FormatText("NotEnough.Missing", {missing}) + "\n" +
                 GlobalLocalisation::GetTextOrKey("NotEnough." + name),
         .Sprite = resources::Load<Sprite>(std::string(currency.icon)),
         .DoneCallback = {DialogManager::Instance(), answered},
         // On the road there is no store.
         .Buttons = OpenScreens::Has(GameScreen::Level) ? DialogButtonsType::Ok : DialogButtonsType::YesNo});
}
