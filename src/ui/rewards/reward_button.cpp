#include "ui/rewards/reward_button.h"

#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/net/http.h"
#include "ui/menu/menu_bottom_toggle.h"

SCENE_FIELDS(RewardButton, SourceForGA)
SCENE_OPERATIONS(RewardButton, OpenRewardScreen)
SCENE_FIELDS(FreeGiftBlip, blip)
SCENE_NEEDS(FreeGiftBlip, blip)

using namespace KRVGameConstants;

void RewardButton::OpenRewardScreen() const
{
    if (!net::IsOnline()) return ShowNoInternetPopup();
    rewardsystemClickedFrom = SourceForGA;
    if (const auto tabs = MenuBottomToggle::Instance())
        tabs->LoadMenu(static_cast<int>(MENUSTATE::Rewards));
    else
        scenes::Add("Rewards");
}

bool FreeGiftBlip::HasNews() const { return IS_FREE_REWARD_AVAILABLE() || IS_VIP_REWARD_AVAILABLE(); }

void FreeGiftBlip::OnEnable()
{
    blip->SetActive(false);
    StartRoutine(Watch());
}

Routine FreeGiftBlip::Watch()
{
    for (;; co_await RealSeconds(0.5f)) blip->SetActive(HasNews());
}
