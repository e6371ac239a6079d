// The end of the career: who has won its last lesson gets his licence, once.
#pragma once

#include "engine/ui/text.h"
#include "vehicle/looks/car_picture.h"

class DrivingLicence : public Component
{
    COMPONENT(DrivingLicence)

public:
    Ref<Text> lessons, stars;
    Ref<CarPicture> car;

    static bool IsEarned(); // by whoever has won all lessons, and doesn't have it yet
    void Show();

private:
    void OnEnable() override;
};
