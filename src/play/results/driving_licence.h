// The driving licence. The first driving test brings it, and once more the last lesson of the career: then as its master.
#pragma once

#include "engine/ui/text.h"
#include "vehicle/looks/car_picture.h"

class DrivingLicence : public Component
{
    COMPONENT(DrivingLicence)

public:
    Ref<Text> lessons, stars;
    Ref<CarPicture> car;
    Ref<Object> passed, master; // the headings

    void ShowIfEarned(); // each once

private:
    void OnEnable() override;
};
