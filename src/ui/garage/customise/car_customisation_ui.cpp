#include "ui/garage/customise/car_customisation_ui.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/game/game_manager.h"
#include "ui/garage/base_garage.h"
#include "ui/garage/ways_in.h"
#include "vehicle/cameras/car_camera_system.h"

#include <numeric>

SCENE_FIELDS(CarCustomisationUI, _CustomiseOptionPanel, _CustomiseButtonsPanel, buttons, title, pricing, picture,
             ResetButton, ResetAllButton, otherPanels, LightControls, sold)
SCENE_NEEDS(CarCustomisationUI, _CustomiseButtonsPanel, pricing)
SCENE_OPERATIONS(CarCustomisationUI, BackButtonPressed, ResetOptions, AskToResetAll, ResetAll, PreviousCam)

namespace
{

[[maybe_unused]] const bool takesStep = (
    GarageBackButtonFunction::TakesStep =
        [] {
            const auto shop = CarCustomisationUI::Instance();
            return shop && shop->BackButtonPressed();
        },
    true);

}

CarCustomisation* CarCustomisationUI::Car()
{
    const auto shop = Instance();
    const auto garage = BaseGarage::Instance();
    if (garage && !garage->CurrentVisibleCar()) return nullptr; // there is but a picture of it
    CarCustomisation* car = CarCustomisation::Instance().Get();
    if (shop && shop->picture)
        car = shop->picture->Car() ? shop->picture->Car()->GetInChildren<CarCustomisation>() : nullptr;
    return car && car->Options() ? car : nullptr;
}

void CarCustomisationUI::OnCreate()
{
    Newest::OnCreate();
    for (size_t i = 0; _CustomiseOptionPanel && i < OptionKinds.size(); ++i)
        _CustomiseOptionPanel->Children().at(i)->Get<Button>()->clicked.Add(
            this, [this, kind = OptionKinds[i].kind] { ShowButtons(kind); });
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->Owner().Get<Button>()->clicked.Add(this, [this, i] { Choose(order.at(i)); });
    if (const auto garage = BaseGarage::Instance())
        garage->_vehicleChanged.Add(this, [this](const DynamicCarProperties&) { ShowCustomiseOptions(); });
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &CarCustomisationUI::Refresh);
}

void CarCustomisationUI::OnStart() { ShowCustomiseOptions(); }

void CarCustomisationUI::Follow(CarCustomisation& car)
{
    car.OptionSelected.RemoveAllOf(this);
    car.VideoCountUpdated.RemoveAllOf(this);
    car.OptionSelected.Add(this, [this](CustomiseOptions kind) {
        const int wanted = std::exchange(priced, -1);
        Refresh();
        if (wanted >= 0 && Car()->Options()->IsUnlocked(kind, wanted)) sold();
    });
    car.VideoCountUpdated.Add(this, [this] { Refresh(); });
}

// ---- The tabs

void CarCustomisationUI::ShowCustomiseOptions()
{
    SetOpen({});
    CarCustomisation* car = Car();
    if (!_CustomiseOptionPanel) return;
    _CustomiseOptionPanel->SetActive(car && car->Options()->Car().CustomiseOption != 0);
    if (!car) return;
    for (size_t i = 0; i < OptionKinds.size(); ++i)
        _CustomiseOptionPanel->Children()[i]->SetActive(car->Options()->Count(OptionKinds[i].kind) > 0);
    ResetAllButton->SetActive(car->Options()->IsAnyChosen());
}

void CarCustomisationUI::SetOpen(std::optional<CustomiseOptions> kind)
{
    mode = kind;
    priced = -1;
    if (_CustomiseOptionPanel) _CustomiseOptionPanel->SetActive(!mode);
    _CustomiseButtonsPanel->SetActive(mode.has_value());
    pricing->Hide();
    for (const Ref<Object>& panel : otherPanels)
        if (panel) panel->SetActive(!mode);
    for (const Ref<Object>& light : LightControls)
        if (light) light->SetActive(mode != CustomiseOptions::NEONS);
}

// ---- The options of a kind

void CarCustomisationUI::ShowButtons(CustomiseOptions kind)
{
    CarCustomisation* car = Car();
    if (!car) return;
    opening(kind);
    order.resize(buttons.size());
    std::iota(order.begin(), order.end(), 0);
    Open(*car, kind);
    Frame(kind);
}

void CarCustomisationUI::Offer(const LooksOffer& offer)
{
    CarCustomisation* car = Car();
    if (!car) return;
    order = offer.order;
    order.resize(buttons.size(), car->Options()->Count(offer.kind)); // the rest stays away
    Open(*car, offer.kind);
    Choose(offer.option);
}

void CarCustomisationUI::Open(CarCustomisation& car, CustomiseOptions kind)
{
    Follow(car);
    SetOpen(kind);
    if (title) title->SetText(GlobalLocalisation::GetTextOrKey(fmt::format("Looks.{}", EnumName(kind))));
    tried = car.Options()->Chosen(kind);
    Refresh();
}

void CarCustomisationUI::Frame(CustomiseOptions kind) const
{
    const auto cameras = CarCameraSystem::Instance();
    if (!cameras) return;
    switch (kind)
    {
    case CustomiseOptions::DECALS: return cameras->EnableDecalCam();
    case CustomiseOptions::RIMS: return cameras->EnableWheelCam();
    case CustomiseOptions::SPOILERS: return cameras->EnableSpoilerCam();
    default: return cameras->EnableDefaultCamera();
    }
}

void CarCustomisationUI::EnableFreeCam()
{
    CancelCall("PreviousCam");
    const auto cameras = CarCameraSystem::Instance();
    if (mode && cameras) cameras->EnableDefaultCamera(); // it goes where the player drags it
}

void CarCustomisationUI::RevertBackCam() { CallLater("PreviousCam", 3); }

void CarCustomisationUI::PreviousCam() const
{
    if (mode) Frame(*mode);
}

void CarCustomisationUI::Refresh()
{
    CarCustomisation* car = Car();
    if (!car || !mode) return;
    for (size_t i = 0; i < buttons.size(); ++i) buttons[i]->Show(*car, *mode, order[i], order[i] == tried);
    if (ResetButton) ResetButton->SetActive(car->Options()->Chosen(*mode) > KindOf(*mode).atFirst);
    if (const auto place = std::ranges::find(order, priced); place != order.end())
        pricing->SetupPricingPanel(*car, *mode, priced, *buttons[place - order.begin()]->Owner().Get<Box>());
    else
        pricing->Hide();
}

void CarCustomisationUI::Choose(int option)
{
    CarCustomisation* car = Car();
    if (!car || !mode) return;
    const bool isLocked = !car->Options()->IsUnlocked(*mode, option);
    constexpr double DoubleClick = 0.5; // seconds
    const double before = std::exchange(chosenAt, time::RealNow());
    // Another click closes its offer; a double click is one. A card without tabs keeps it open.
    const bool closes = _CustomiseOptionPanel && priced == option && chosenAt - before > DoubleClick;
    priced = isLocked && !closes ? option : -1;
    tried = option;
    car->OptionClicked(*mode, option);
    Refresh();
}

bool CarCustomisationUI::BackButtonPressed()
{
    if (!mode) return false;
    if (CarCustomisation* car = Car()) car->ApplyCustomOptions(); // what was only tried on comes off
    if (const auto cameras = CarCameraSystem::Instance()) cameras->EnableDefaultCamera();
    ShowCustomiseOptions();
    if (const auto garage = BaseGarage::Instance()) garage->ReInit(); // videos for a colour count for the car, too
    return true;
}

// ---- Back to how the car came

void CarCustomisationUI::ResetOptions()
{
    if (!Car() || !mode) return;
    resetting(false);
    tried = KindOf(*mode).atFirst;
    Car()->ResetOptions(*mode);
}

void CarCustomisationUI::AskToResetAll()
{
    const auto answered = [this](DialogInstance& dialog) {
        if (dialog.DialogResult == DialogResultType::Yes) ResetAll();
    };
    DialogManager::Show("", {.Title = GlobalLocalisation::GetTextOrKey("Looks.Reset.Title"),
                             .TextKey = "Looks.Reset.Text",
                             .DoneCallback = {this, answered},
                             .Buttons = DialogButtonsType::YesNo});
}

void CarCustomisationUI::ResetAll()
{
    if (!Car()) return;
    resetting(true);
    Car()->ResetAll();
    ShowCustomiseOptions();
}
