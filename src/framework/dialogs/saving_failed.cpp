// Tells the player when the game can't save, once for each time that it begins.

#include "engine/core/runtime.h"
#include "engine/storage/save_state.h"
#include "framework/localisation/global_localisation.h"
#include "platform/system_dialogs.h"

namespace framework
{

namespace
{

class SavingFailed : public System
{
    void OnFrameDone() override
    {
        const bool before = std::exchange(wereKept, preferences::AreKept());
        if (wereKept || !before) return;
        const auto text = [](std::string_view key) { return GlobalLocalisation::GetTextOrKey(key); };
        platform::SystemDialogs().ShowAlert(text("SavingFailed.Title"), text("SavingFailed.Message"),
                                            {text("Button.Ok")});
    }

    bool wereKept = true;
};
ENGINE_SYSTEM(SavingFailed, 100)

}

}
