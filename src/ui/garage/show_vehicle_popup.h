// On a button: offers one car to buy, or to borrow for the next lesson.
#pragma once

#include "engine/ui/text.h"
#include "framework/buttons/on_button_click.h"
#include "framework/dialogs/dialog_instance.h"
#include "garage/catalogue/car_record.h"

class ShowVehiclePopUp : public OnButtonClick
{
    COMPONENT(ShowVehiclePopUp)

public:
    std::string car;
    Ref<Text> news; // what the player has got
    Event<> onVehicleGot;

    void Show(const std::string& carName);

private:
    void OnEnable() override;
    void OnClick() override { Show(car); }
    void DoneCallback(DialogInstance& dialog);
    void Got(const std::string& what);

    std::shared_ptr<DynamicCarProperties> offered;
};
