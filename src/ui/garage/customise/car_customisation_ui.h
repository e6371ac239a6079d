// The paint shop: a tab for each kind of thing that can be changed on the car on show, and the options of one of them. A tap
// puts an option on the car at once; above one that isn't the player's its price opens.
#pragma once

#include "framework/game/newest.h"
#include "garage/customise/looks_offer.h"
#include "ui/garage/customise/custom_option_button.h"
#include "ui/garage/customise/pricing_panel.h"
#include "vehicle/looks/car_picture.h"

class CarCustomisationUI : public Newest<CarCustomisationUI>
{
    COMPONENT(CarCustomisationUI)

public:
    // All but the options may be missing.
    Ref<Object> _CustomiseOptionPanel;  // the tabs: a Button for each of OptionKinds, in their order
    Ref<Object> _CustomiseButtonsPanel; // the options
    std::vector<Ref<CustomOptionButton>> buttons;
    Ref<Text> title;
    Ref<PricingPanel> pricing;
    Ref<CarPicture> picture; // shows its car; none: that is the newest there is
    Ref<Object> ResetButton, ResetAllButton;
    std::vector<Ref<Object>> otherPanels;   // make room for the options
    std::vector<Ref<Object>> LightControls; // go out, so that neon is seen
    Event<> sold;                           // an option, to the player

    // Of whichever shop is open, before it does so.
    static inline Event<CustomiseOptions> opening; // a tab
    static inline Event<bool> resetting;           // true: all tabs; false: the one that is open

    // The car that is customised; none while another one comes.
    static CarCustomisation* Car();

    void ShowCustomiseOptions();             // the tabs
    void ShowButtons(CustomiseOptions kind); // its options
    void Offer(const LooksOffer& offer);     // the same, in their order, with one of them on the car
    void Choose(int option);                 // as if it were tapped
    bool BackButtonPressed();                // from the options to the tabs; false where none are open
    void ResetOptions();
    void AskToResetAll();
    void ResetAll();
    void EnableFreeCam(); // to look round the car while a palette is open
    void RevertBackCam(); // a little later
    void PreviousCam() const;
    std::optional<CustomiseOptions> CurrentMode() const { return mode; }

private:
    void OnCreate() override;
    void OnStart() override;

    void Open(CarCustomisation& car, CustomiseOptions kind);
    void Follow(CarCustomisation& car);
    void Refresh();
    void Frame(CustomiseOptions kind) const;
    void SetOpen(std::optional<CustomiseOptions> kind);

    std::optional<CustomiseOptions> mode;
    std::vector<int> order; // of the options, by button
    int tried = -1;         // the option that the car shows
    int priced = -1;        // whose price is open
    double chosenAt = 0;    // the latest click on an option; real time
};
