#include "ui/garage/customise/pricing_panel.h"

#include "engine/core/field_types.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "services/video_countdown.h"

SCENE_FIELDS(PricingPanel, CoinButton, VideoAdsButton, KeysButton, BlueprintButton, DownArrow, driveNow)
SCENE_NEEDS(PricingPanel, CoinButton, VideoAdsButton, KeysButton, BlueprintButton, DownArrow)

void PricingPanel::SetupPricingPanel(CarCustomisation& car, CustomiseOptions kind, int option, const Box& button)
{
    Owner().SetActive(true);
    const CustomOptionPricing& price = car.Options()->Car().PriceOf(kind, option);
    const std::pair<PriceOptions, Ref<Object>> ways[] = {{PriceOptions::VIDEO, VideoAdsButton},
                                                         {PriceOptions::COINS, CoinButton},
                                                         {PriceOptions::KEYS, KeysButton},
                                                         {PriceOptions::BLUEPRINTS, BlueprintButton}};
    for (const auto& [way, shown] : ways)
    {
        const bool isVideo = way == PriceOptions::VIDEO;
        const int amount = isVideo ? car.Options()->VideosLeft(kind, option) : PriceIn(way, price);
        shown->SetActive(amount > 0);
        shown->Find("Label")->Get<Text>()->SetText(
            isVideo ? counted::Text(amount, "ChapterUnlockPopup.FreeDriveWatchAdText") : std::to_string(amount));
        auto& pay = shown->Get<Button>()->clicked;
        pay.RemoveAllOf(this);
        pay.Add(this, [=, owner = Ref<CarCustomisation>(car), way = way] {
            if (!owner) return;
            if (isVideo)
                owner->WatchVideoToSetOption(kind, option);
            else
                owner->SpendToSetOption(kind, option, way);
        });
    }
    if (driveNow) return;
    ui::UpdateLayout();
    AlignPanel(button);
}

void PricingPanel::MakeRoom(bool isOpen) const
{
    if (driveNow) driveNow->SetActive(!isOpen);
}

// Above the option, and within the screen; its arrow stays at the option.
void PricingPanel::AlignPanel(const Box& button)
{
    constexpr float Margin = 24, Gap = 36; // units
    Box& panel = *Get<Box>();
    const Box& canvas = *Owner().GetInParents<Canvas>()->Owner().Get<Box>();
    const Rect option = button.Area(), screen = canvas.Area();
    const Vector2 top = canvas.FromScreen(button.ToScreen({option.x + option.width / 2, option.y + option.height}));
    const float half = panel.Size().x / 2;
    const float x = Clamp(top.x, screen.x + half + Margin, screen.x + screen.width - half - Margin);
    const Box& parent = *Owner().Parent()->Get<Box>();
    panel.position = {0, 0};
    panel.MoveBy(parent.FromScreen(canvas.ToScreen({x, top.y + Gap})) - parent.Area().Center());
    DownArrow->position.x = DownArrow->IsTurned() ? x - top.x : top.x - x;
}
