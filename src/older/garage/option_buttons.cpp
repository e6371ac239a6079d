/*
 * Runs the palettes of options for the customised car. Each button takes its index from its place
 * when it is created, then checks at every frame whether another car has come, and subscribes to
 * that one. A tap goes to the car first, then opens or hides the price panel, and at last redraws
 * the buttons below the same parent. They share `priced`, the button whose price was opened last,
 * which decides what counts as selected and who answers the car's events. ReOrderOptions moves
 * buttons later without touching their index, so place and option number then differ.
 */
#include "older/garage/option_buttons.h"

#include "core/once.h"
#include "core/open_screens.h"
#include "engine/animation/animator.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "ui/garage/customise/car_customisation_ui.h"
#include "ui/garage/customise/pricing_panel.h"

SCENE_FIELDS(CustomOptionStatus::Labels, LabelType, Image)
SCENE_FIELDS(CustomOptionStatus, Locked, Unlocked, Label, OnlyVideoOption, VideoOption, CoinsOption, KeysOption,
             BlueprintsOption, OnlyVideoText, LabelImages)
SCENE_FIELDS(CustomOptionIcon, Icon)
SCENE_FIELDS(ColorCustomOptionButton, option, ColorImage, Selected, ownedPanel, hand, tagImage, hotSprite,
             perfectSprite, tagText)
SCENE_FIELDS(DecalCustomOptionButton, option, DecalImage, Selected, ownedPanel, hand, tagImage, hotSprite,
             perfectSprite, tagText)
SCENE_FIELDS(RimCustomOptionButton, option, RimImage, Selected, ownedPanel, tagImage, hotSprite, perfectSprite, tagText)
SCENE_FIELDS(SpoilerCustomOptionButton, option, SpoilerImage, Selected, ownedPanel, tagImage, hotSprite, perfectSprite,
             tagText)
SCENE_FIELDS(NeonCustomOptionButton, option, NeonImage, Selected, ownedPanel, hand, tagImage, hotSprite, perfectSprite,
             tagText)
SCENE_FIELDS(ReOrderOptions, kind)
SCENE_OPERATIONS(ReOrderOptions, UpdateOrder, SetStatus)

namespace
{

// Searched anew at each call and possibly null, so callers test it.
PricingPanel* Prices() { return FindComponent<PricingPanel>(true); }

Sprite* PictureOf(CustomiseOptions option, const std::string& name)
{
    const bool isModel = option == CustomiseOptions::RIMS || option == CustomiseOptions::SPOILERS;
    // For colours, decals and neons this holds the spoilers' path too, but isModel keeps it from
    // being loaded.
    const char* folder = option == CustomiseOptions::RIMS ? "Cars/Rims/" : "Cars/Spoilers/";
    const auto* model = isModel ? resources::Load<Object>(folder + name) : nullptr;
    const auto* icon = model ? model->GetInChildren<CustomOptionIcon>(true) : nullptr;
    // A model without an icon of its own falls back to the picture by name, as do the kinds that
    // have no model.
    return icon && icon->Icon ? icon->Icon.Get() : resources::Load<Sprite>("Pictures/Options/" + name);
}

// As if by a finger: it is seen to go down.
void Press(OlderOptionButton& button)
{
    button.OnButtonClick();
    if (auto* animator = button.Get<Animator>()) animator->SetTrigger("Pressed");
}

}

void CustomOptionStatus::SetStatus(bool isLocked, int option) const
{
    // A negative option leaves both marks as they stand.
    if (option < 0) return;
    if (Locked) Locked->SetActive(isLocked);
    if (Unlocked) Unlocked->SetActive(!isLocked);
}

// ---- A button

void OlderOptionButton::OnCreate()
{
    const auto others = Owner().Parent() ? Owner().Parent()->Children() : std::vector<Object*>{&Owner()};
    // Only siblings with such a button count: behind a heading and one button, the next button
    // gets 1, not 2. Without a parent it is 0.
    index = static_cast<int>(std::count_if(others.begin(), std::ranges::find(others, &Owner()),
                                           [](const Object* each) { return each->Get<OlderOptionButton>(); }));
    if (tagImage) tagImage->Owner().SetActive(false);
    if (auto* button = Get<Button>()) button->clicked.Add(this, &OlderOptionButton::OnButtonClick);
}

// Another car may have come.
void OlderOptionButton::Follow()
{
    CarCustomisation* car = CarCustomisationUI::Car();
    // This runs at every frame, so it must end here unless the car has changed. Null is remembered
    // as well, before the next check ends the method.
    if (followed == car) return;
    followed = car;
    if (!car) return;
    // Whatever kind was selected, the priced button hides the panel; only buttons of that kind
    // redraw.
    car->OptionSelected.Add(this, [this](CustomiseOptions kind) {
        if (priced == this && Prices()) Prices()->Hide();
        if (kind == option) UpdateCustomOptionButton();
    });
    // Sets the panel up again, so that it shows the new count while the option is still locked.
    car->VideoCountUpdated.Add(this, [this] {
        if (priced == this && followed && isLocked) OpenPrice(*followed);
    });
    UpdateCustomOptionButton();
}

CustomOptionType OlderOptionButton::Label() const
{
    // Without a car, or with more buttons than options, the label is NONE.
    const CarOptions* options = followed ? followed->Options() : nullptr;
    return options && index < options->Count(option) ? options->Car().PriceOf(option, index).Label
                                                     : CustomOptionType::NONE;
}

// The last one that was tapped, or what the car wears.
bool OlderOptionButton::IsSelected(const CarCustomisation& car) const
{
    // If the car wears rim 2 and the locked rim 5 was tapped, 5 is marked and 2 isn't. A priced
    // neon has no say over rims.
    return priced && priced->option == option ? priced == this : car.Options()->Chosen(option) == index;
}

void OlderOptionButton::UpdateCustomOptionButton()
{
    if (!followed || !followed->Options()) return;
    const int count = followed->Options()->Count(option);
    if (index >= count) return (count > 0 ? Owner() : *Owner().Parent()).SetActive(false); // or the whole palette
    isLocked = !followed->Options()->IsUnlocked(option, index);
    if (option == CustomiseOptions::NEONS)
    {
        log::Debug("CUSTOMISE --> Update Neon Option {} Button", index);
        log::Debug("{}{}_Label :{}", EnumName(option), index, EnumName(Label()));
        if (IsSelected(*followed)) log::Debug("CUSTOMISE --> Neon Option {} Button Selected", index);
    }
    // Once the option is unlocked, the mark goes back to what the car wears. This has to come
    // before IsSelected is asked below.
    if (!isLocked && priced == this) priced = nullptr;
    UpdatePicture(*followed);
    UpdateTag();
    if (ownedPanel) ownedPanel->SetActive(!isLocked);
    if (Selected) Selected->SetActive(IsSelected(*followed));
    if (const auto* status = Owner().GetInChildren<CustomOptionStatus>(true)) status->SetStatus(isLocked, index);
}

void OlderOptionButton::UpdatePicture(const CarCustomisation& car) const
{
    if (!picture || index >= car.Options()->Count(option)) return;
    const std::string name = car.Picture(option, index);
    // A named picture wins; an empty name means that the option is shown by its colour.
    if (!name.empty()) return picture->SetSprite(PictureOf(option, name));
    const Color color = car.Swatch(option, index);
    // Opaque, whatever alpha the swatch has.
    picture->color = {color.r, color.g, color.b, 1};
}

void OlderOptionButton::UpdateTag() const
{
    if (tagText) tagText->SetText(GlobalLocalisation::GetTextOrKey(fmt::format("Tag.{}.Text", EnumName(Label()))));
    if (!tagImage) return;
    const bool isHot = Label() == CustomOptionType::HOT;
    // Other labels have no badge. They get perfectSprite below too, but on a hidden object.
    tagImage->Owner().SetActive(isHot || Label() == CustomOptionType::PERFECT);
    tagImage->sprite = isHot ? hotSprite : perfectSprite;
}

void OlderOptionButton::OnButtonClick()
{
    if (hand) hand->SetActive(false);
    const Ref<CarCustomisation> car = followed;
    if (!car || !car->Options()) return;
    isLocked = !car->Options()->IsUnlocked(option, index);
    PricingPanel* panel = Prices();
    // Read before the car hears of the tap: the OptionSelected handler can hide the panel, and a
    // second tap would then pass for a first.
    const bool isOpen = panel && panel->Owner().IsActive() && priced == this;
    car->OptionClicked(option, index);
    // A second tap on the same locked option closes the panel, but only in the garage; elsewhere
    // it is set up again.
    if (isLocked && isOpen && OpenScreens::Has(GameScreen::Garage))
        panel->Hide();
    else if (isLocked)
        OpenPrice(*car);
    // The siblings redraw last, as a new `priced` takes the mark from one of them.
    for (auto* each : Owner().Parent()->GetAllInChildren<OlderOptionButton>()) each->UpdateCustomOptionButton();
}

void OlderOptionButton::OpenPrice(CarCustomisation& car)
{
    // Set even where there is no panel, so that the mark still moves.
    priced = this;
    if (PricingPanel* panel = Prices()) panel->SetupPricingPanel(car, option, index, *Get<Box>());
}

// ---- The order of a palette

void ReOrderOptions::OnStart()
{
    // Taken once, before the order changes; children added later are left out of SetStatus.
    for (Object* child : Owner().Children()) childs.emplace_back(child);
    CallLater("UpdateOrder", 0.2f); // the car has come, and says what is locked
}

void ReOrderOptions::SetStatus(bool isShown) const
{
    for (const Ref<Object>& child : childs)
        if (child) child->SetActive(isShown);
}

void ReOrderOptions::UpdateOrder()
{
    auto buttons = Owner().GetAllInChildren<OlderOptionButton>();
    if (buttons.empty()) return;
    // Until that step is done the order stays, and the first button is pressed, locked or not.
    if (!WasOnce("LevelEndOnBoarding")) return Press(*buttons.front());

    // HOT stays, PERFECT goes to the front and the rest to the end, in turn. So NONE a, HOT b,
    // PERFECT c, NONE d become c, b, a, d. Several PERFECT ones end up in reverse order.
    for (const auto* button : buttons)
    {
        const CustomOptionType label = button->Label();
        if (label == CustomOptionType::HOT) continue;
        const int last = static_cast<int>(button->Owner().Parent()->Children().size()) - 1;
        button->Owner().SetSiblingIndex(label == CustomOptionType::PERFECT ? 0 : last);
    }
    // Fetched again, since the list above still has the order from before the moves.
    buttons = Owner().GetAllInChildren<OlderOptionButton>();
    std::erase_if(buttons, [](const auto* button) { return !button->IsLocked(); });
    // With nothing locked there is nothing to try on, and the size below must not be zero.
    if (buttons.empty()) return;
    Stored<int> next{kind + "_upsell_counter", 0};
    // The list shrinks as options are unlocked, so the stored place is kept within it: 5 with
    // three buttons left gives 2, and a negative one gives 0.
    const size_t at = std::min<size_t>(static_cast<size_t>(std::max<int>(next, 0)), buttons.size() - 1);
    Press(*buttons[at]);
    // Wraps around: after place 3 of four comes 0.
    next = static_cast<int>((at + 1) % buttons.size());
}
