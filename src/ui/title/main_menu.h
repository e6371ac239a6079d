// The main menu with the player's car in it: the rooms below it see that it is open. A test drive that was left ends here.
#pragma once

#include "engine/render/camera.h"
#include "vehicle/cameras/car_showcase.h"
#include "vehicle/looks/cars.h"

class MainMenuManager : public CarShowcase
{
    COMPONENT(MainMenuManager)

public:
    MainMenuManager() : CarShowcase(Place::MainMenu) {}

private:
    void OnCreate() override;
    void OnFrame() override;
    Object* CurrentCar() const override;

    std::optional<Vector3> home; // of the camera, for a car of middling size
};
