#include "ui/garage/customise/custom_option_button.h"

#include "economy/currency.h"
#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"

SCENE_FIELDS(CustomOptionButton, swatch, picture, Selected, price, ownedPanel, tagImage, tagText)
SCENE_NEEDS(CustomOptionButton, swatch, picture, Selected, price, ownedPanel, tagImage, tagText)

static std::string ShortPrice(const CustomOptionPricing& price)
{
    for (const PriceOptions way : {PriceOptions::COINS, PriceOptions::KEYS, PriceOptions::BLUEPRINTS})
        if (const int amount = PriceIn(way, price); amount > 0)
            return fmt::format("{} <sprite={}>", amount, CurrencyOf(way)->icon);
    return "<sprite=UI/Icons/Lock>";
}

void CustomOptionButton::Show(const CarCustomisation& car, CustomiseOptions kind, int option, bool isWorn)
{
    const CarOptions& options = *car.Options();
    const bool exists = option < options.Count(kind);
    Owner().SetActive(exists);
    if (!exists) return;

    const std::string name = car.Picture(kind, option);
    picture->Owner().SetActive(!name.empty());
    swatch->Owner().SetActive(name.empty());
    if (name.empty())
        swatch->color = car.Swatch(kind, option);
    else
        picture->sprite = resources::Load<Sprite>("Pictures/Options/" + name);

    const bool isHis = options.IsUnlocked(kind, option);
    Selected->SetActive(isWorn);
    price->Owner().Parent()->SetActive(!isHis);
    ownedPanel->SetActive(isHis);
    const CustomOptionPricing& pricing = options.Car().PriceOf(kind, option);
    price->SetText(ShortPrice(pricing));
    const CustomOptionType label = pricing.Label;
    tagImage->SetActive(!isHis && (label == CustomOptionType::HOT || label == CustomOptionType::PERFECT));
    tagText->SetText(GlobalLocalisation::GetTextOrKey(fmt::format("Tag.{}.Text", EnumName(label))));
}
