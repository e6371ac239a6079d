#include "ui/store/about_currency.h"

#include "core/state/neighbours.h"
#include "economy/currency.h"
#include "engine/core/field_types.h"
#include "framework/dialogs/dialog_manager.h"

using KRVGameConstants::neighbours;

SCENE_FIELDS(AboutCurrency, currency)
SCENE_FIELDS(AboutRank)

void AboutCurrency::OnClick()
{
    const auto text = [name = EnumName(currency)](const char* group) {
        return GlobalLocalisation::GetTextOrKey(fmt::format("{}.{}", group, name));
    };
    const Currency& about = *CurrencyOf(currency);
    const auto answered = [tab = about.tab](DialogInstance& dialog) {
        if (dialog.DialogResult == DialogResultType::Yes) neighbours.OpenStore(tab);
    };
    DialogManager::Show("NotEnoughCurrency", {.Title = text("Store"),
                                              .Text = text("Buys") + '\n' + text("NotEnough"),
                                              .Sprite = resources::Load<Sprite>(std::string(about.icon)),
                                              .DoneCallback = {DialogManager::Instance(), answered},
                                              .Buttons = DialogButtonsType::YesNo});
}

void AboutRank::OnClick()
{
    DialogManager::Show("", {.TitleKey = "Experience.About.Title", .TextKey = "Experience.About.Text"});
}
