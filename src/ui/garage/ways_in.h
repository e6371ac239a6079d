// What leads into the garage, and out of it again.
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "ui/navigation/back_button.h"

// One step back, then to the menu.
class GarageBackButtonFunction : public BackButtonFunction
{
    COMPONENT(GarageBackButtonFunction)

public:
    // A palette lies open, say: true once it has taken the step.
    static inline bool (*TakesStep)() = [] { return false; };

    void GoBack() override;
};

// On the mark at the menu's button: an update has brought new cars, or keys or blueprints are enough for one by now, and the player
// hasn't looked since.
class GarageBlipNewCars : public Component
{
    COMPONENT(GarageBlipNewCars)

public:
    void GarageClickedByUpdatedUser();

private:
    void OnStart() override;
};

// Beside a dialog, once for each installation: an invitation to see a car, which stays the garage's.
class ShowGarageWelcomeScreen : public Component
{
    COMPONENT(ShowGarageWelcomeScreen)

public:
    std::string CarToShow = "ts_sed_005";

private:
    void OnStart() override;
    void DoneCallback(DialogInstance& dialog);
    void ShowGarage() const;
};
