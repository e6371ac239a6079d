// Tells the player which car a blueprint is of, and how many it still needs. With the last one comes the car, to be driven
// at once.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "garage/blueprints/blueprint_data.h"

class BlueprintsNotificationHandler : public Component
{
    COMPONENT(BlueprintsNotificationHandler)

public:
    Ref<BlueprintDataSO> blueprintData;
    Ref<Object> notifiCation; // for seven seconds of driving
    Ref<Text> bpCountText, carNameText;
    Ref<Image> carImage;
    Ref<Object> unlockPanel;
    Ref<Text> UnlockedCarText;
    Ref<Image> rewardCarImage;

    void GetCarname(const std::string& car);

    // The buttons of the panel.
    void DriveNow();
    void Close();

private:
    void OnStart() override;
    void ShowNewCar();
    Routine HideNotification();
    void CountPanel(const char* action, const char* button = "") const;

    std::string lastCollectedBPName;
    bool isDriving = true, hearsDisplay = false;
};
