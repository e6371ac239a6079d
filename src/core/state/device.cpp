#include "core/state/device.h"

#include "core/state/economy.h"
#include "core/state/locale_flags.h"
#include "core/state/neighbours.h"
#include "core/state/run.h"
#include "engine/app/locale.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/core/text.h"
#include "framework/dialogs/dialog_manager.h"
#include "platform/device_info.h"
#include "platform/settings.h"
#include "platform/system_dialogs.h"

#include <charconv>

SCENE_FIELDS(LocaleFlagSet, Locale, Flag)
SCENE_FIELDS(LocaleFlagMapping, DefaultFlag, FlagToLocales)

Sprite* LocaleFlagMapping::GetLocaleFlag(std::string_view Locale) const
{
    for (const LocaleFlagSet& set : FlagToLocales)
        if (text::ToLower(set.Locale) == text::ToLower(Locale)) return set.Flag;
    return DefaultFlag;
}

namespace KRVGameConstants
{

int GetQualityLevel()
{
    const auto& device = platform::Device(); // in megabytes
    const int level = device.memory > 2048 ? 2 : device.memory > 1028 && device.graphicsMemory > 1024 ? 1 : 0;
    log::Info("Setting {}", std::array{"low", "Mid", "High"}[level]);
    return level;
}

float ApplicationVersion()
{
    float number = 0;
    std::from_chars(Version, Version + std::strlen(Version), number); // a point in every language
    return number;
}

std::string GetLocaleCode()
{
    const std::string code = locale::Code().empty() ? "en_US" : locale::Code();
    log::Info("Locale: {}", code);
    return code;
}

const std::string& CurrentLocale()
{
    static const std::string locale = GetLocaleCode();
    return locale;
}

Sprite* CurrentFlag()
{
    const auto* flags = resources::Load<LocaleFlagMapping>("LocaleFlags");
    return flags ? flags->GetLocaleFlag(CurrentLocale()) : nullptr;
}

std::string RateUsLink() { return platform::Settings().storePage; }

std::string dynamicDataLink()
{
    const std::string& host = platform::Settings().gameInit;
    return host.empty() ? "" : host + "/games/init?game_id=yvb_android";
}

bool IsMissionActive() { return neighbours.IsMissionActive(); }

void ShowNoInternetPopup()
{
    static Ref<DialogInstance> open;
    if (open) return;
    bool isRewardAsked = false;
    if (const Scene* scene = scenes::Active(); scene && scene->name == SceneName::INTERIMSCREEN)
    {
        if (!neighbours.IsInterimNextPressed())
        {
            isRewardAsked = IS_FREE_REWARD_AVAILABLE() || IS_VIP_REWARD_AVAILABLE();
            if (!isRewardAsked) return;
        }
    }
    else if (neighbours.IsStoreOpen())
        isRewardAsked = std::exchange(isFreeRewardPressedinStore, false);
    open = DialogManager::Show(
        "NoInternetPopup", {.TitleKey = "NoInternetPopup.Title",
                            .TextKey = isRewardAsked ? "NoInternetPopupRewardClaim.Message" : "NoInternetPopup.Message",
                            .Buttons = DialogButtonsType::Ok});
}

void ShowOfflineAlert()
{
    constexpr auto said = [](std::string_view key) { return GlobalLocalisation::GetTextOrKey(key); };
    platform::SystemDialogs().ShowAlert(said("ExitAd.Offline.Title"), said("ExitAd.Offline.Message"),
                                        {said("Button.Ok")});
}

}
