// Tells the player which car a blueprint is of, and how many it still needs. With the last one comes the car, to be driven
// at once.
#pragma once

#include "engine/core/event.h"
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
    Ref<Text> UnlockedCarText, newCarName;
    Ref<Image> rewardCarImage;

    void GetCarname(const std::string& car);

    // The buttons of the panel.
    void DriveNow();
    void Close();

    // With the car's id.
    static inline Event<const std::string&> partShown;
    static inline Event<const std::string&, int> carShown;     // and how many parts it has taken
    static inline Event<const std::string&, bool> carAnswered; // whether it is driven at once

private:
    void OnStart() override;
    void ShowNewCar();
    Routine HideNotification();

    std::string lastCollectedBPName;
    bool isDriving = true, hearsDisplay = false;
};
