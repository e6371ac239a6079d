// The options in palettes of older scenes: a class for each kind of thing that can be changed on a car. Its buttons stand side
// by side in the order of the options, follow the car that is customised, and open the PricingPanel above what isn't the player's
// yet. Today's palettes are made of CustomOptionButton.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/localisation/localisable.h"
#include "vehicle/looks/car_customisation.h"

// On a button: a lock, or the mark of what is owned. The scene fills the rest.
class CustomOptionStatus : public Component
{
    COMPONENT(CustomOptionStatus)

public:
    struct Labels
    {
        CustomOptionType LabelType = CustomOptionType::NONE;
        Ref<Sprite> Image;
    };

    Ref<Object> Locked, Unlocked, Label;
    Ref<Object> OnlyVideoOption, VideoOption, CoinsOption, KeysOption, BlueprintsOption;
    LocalisableText OnlyVideoText;
    std::vector<Labels> LabelImages;

    void SetStatus(bool isLocked, int option) const;
};

// On a template of rims or of a spoiler: its picture in these palettes, where it isn't that of its name.
class CustomOptionIcon : public Component
{
    COMPONENT(CustomOptionIcon)

public:
    Ref<Sprite> Icon;
};

class OlderOptionButton : public Component
{
public:
    CustomiseOptions option; // that of the class, also where a scene names it
    // All may be missing, as the picture may.
    Ref<Object> Selected, ownedPanel, hand; // the last one points at it until the first tap
    Ref<Image> tagImage;                    // the badge, and what it shows
    Ref<Sprite> hotSprite, perfectSprite;
    Ref<Text> tagText;

    bool IsLocked() const { return isLocked; }
    CustomOptionType Label() const;
    void OnButtonClick();

protected:
    OlderOptionButton(CustomiseOptions option, const Ref<Image>& picture) : option(option), picture(picture) {}

private:
    void OnCreate() override;
    void OnEnable() override { Follow(); }
    void OnFrame() override { Follow(); }

    void Follow();
    void UpdateCustomOptionButton();
    void UpdatePicture(const CarCustomisation& car) const;
    void UpdateTag() const;
    void OpenPrice(CarCustomisation& car);
    bool IsSelected(const CarCustomisation& car) const;

    const Ref<Image>& picture;
    int index = 0; // of the option: its place when it was made
    bool isLocked = false;
    Ref<CarCustomisation> followed;
    static inline Ref<OlderOptionButton> priced; // the one below the open panel
};

class ColorCustomOptionButton : public OlderOptionButton
{
    COMPONENT(ColorCustomOptionButton)

public:
    ColorCustomOptionButton() : OlderOptionButton(CustomiseOptions::COLORS, ColorImage) {}
    Ref<Image> ColorImage;
};

class DecalCustomOptionButton : public OlderOptionButton
{
    COMPONENT(DecalCustomOptionButton)

public:
    DecalCustomOptionButton() : OlderOptionButton(CustomiseOptions::DECALS, DecalImage) {}
    Ref<Image> DecalImage;
};

class RimCustomOptionButton : public OlderOptionButton
{
    COMPONENT(RimCustomOptionButton)

public:
    RimCustomOptionButton() : OlderOptionButton(CustomiseOptions::RIMS, RimImage) {}
    Ref<Image> RimImage;
};

class SpoilerCustomOptionButton : public OlderOptionButton
{
    COMPONENT(SpoilerCustomOptionButton)

public:
    SpoilerCustomOptionButton() : OlderOptionButton(CustomiseOptions::SPOILERS, SpoilerImage) {}
    Ref<Image> SpoilerImage;
};

class NeonCustomOptionButton : public OlderOptionButton
{
    COMPONENT(NeonCustomOptionButton)

public:
    NeonCustomOptionButton() : OlderOptionButton(CustomiseOptions::NEONS, NeonImage) {}
    Ref<Image> NeonImage;
};

// On such a palette after a drive: what suits the car best comes first, and one of what the player lacks is tried on, each time
// the next one.
class ReOrderOptions : public Component
{
    COMPONENT(ReOrderOptions)

public:
    std::string kind; // "neon", "decal", "spoiler" or "rim": each counts by itself

    void UpdateOrder();
    void SetStatus(bool isShown) const; // of what stood there at first

private:
    void OnStart() override;

    std::vector<Ref<Object>> childs;
};
