// A hazard explains itself: the drive goes on once the player has said Ok.
#pragma once

#include "framework/dialogs/dialog_manager.h"

// `then` follows Ok only; at once where no dialog can open.
template <class T>
Ref<framework::DialogInstance> Explain(T& hazard, std::string_view dialog, std::string textKey, void (T::*then)(),
                                       const framework::TextParameters& values = {})
{
    using namespace framework;
    const auto done = [&hazard, then](DialogInstance& answered) {
        if (answered.DialogResult == DialogResultType::Ok) (hazard.*then)();
    };
    const std::string text = LocalisableText::CreateLocalised(std::move(textKey)).FormatValue(values);
    DialogInstance* shown = DialogManager::Show(dialog, {.Text = text, .DoneCallback = {&hazard, done}});
    if (!shown) (hazard.*then)();
    return shown;
}
