// The end of the career: its last lesson brings the licence, once.
#pragma once

#include "engine/ui/text.h"
#include "vehicle/looks/car_picture.h"

class DrivingLicence : public Component
{
    COMPONENT(DrivingLicence)

public:
    Ref<Text> lessons, stars;
    Ref<CarPicture> car;

    static bool IsEarned(); // all lessons are won, and the licence was not shown yet
    void Show();

private:
    void OnEnable() override;
};
