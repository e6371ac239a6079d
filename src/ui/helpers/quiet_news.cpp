#include "ui/helpers/quiet_news.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/ui/backdrop.h"
#include "play/hud/in_game_hud.h"

SCENE_FIELDS(QuietNews, card, duration)
SCENE_NEEDS(QuietNews, card)

bool QuietNews::IsQuiet()
{
    const auto introduction = InGameHUD::Instance();
    const bool isBeforeDrive = introduction && introduction->Owner().IsActive();
    return !Backdrop::IsUp() && (isBeforeDrive || OpenScreens::Has(GameScreen::MainMenu));
}

void QuietNews::OnFrame()
{
    constexpr float Enough = 1;                           // seconds, for who drives off at once
    const bool isShown = Instance() == this && IsQuiet(); // one after the other
    if (card->IsActive() != isShown) card->SetActive(isShown);
    if (isShown) shown += time::RealDelta();
    if (shown > (isShown ? duration : Enough)) Destroy(&Owner());
}
