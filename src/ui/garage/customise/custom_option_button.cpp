#include "ui/garage/customise/custom_option_button.h"

#include "engine/core/field_types.h"
#include "framework/localisation/global_localisation.h"

SCENE_FIELDS(CustomOptionButton, swatch, picture, Selected, locked, ownedPanel, tagImage, tagText)
SCENE_NEEDS(CustomOptionButton, swatch, picture, Selected, locked, ownedPanel, tagImage, tagText)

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
    locked->SetActive(!isHis);
    ownedPanel->SetActive(isHis);
    const CustomOptionType label = options.Car().PriceOf(kind, option).Label;
    tagImage->SetActive(!isHis && (label == CustomOptionType::HOT || label == CustomOptionType::PERFECT));
    tagText->SetText(GlobalLocalisation::GetTextOrKey(fmt::format("Tag.{}.Text", EnumName(label))));
}
