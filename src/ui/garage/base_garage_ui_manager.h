// What the garage's screen tells of the car on show, and which buttons it offers for it.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "garage/blueprints/blueprint_data.h"
#include "garage/catalogue/car_record.h"
#include "ui/garage/showroom_parts.h"

class BaseGarageUIManager : public Component
{
    COMPONENT(BaseGarageUIManager)

public:
    int MAXSpeed = 300, MAXHealth = 10; // what fills the bars

    Ref<Text> CarNameText, CarNumber, CarSpeed, CarHealth, ownCar;
    Ref<Image> CarSpeedFill, CarHealthFill;

    // Each has its text below it, as "Label".
    Ref<Object> SelectCurrentCar, CoinsButton, BluePrintsButton, KeysButton, WatchVideoButton, TestDriveVideoButton,
        TestDriveButton;
    Ref<Text> TestDriveInfoText;
    Ref<Object> UnlockVehicleLabel; // a lock, while the car isn't the player's
    Ref<Object> UnlockByXPLabel;
    Ref<StarsRequired> XPBadge; // on it

    // A car that only its own blueprints bring.
    Ref<Object> BluePrintsPanel;
    Ref<Text> bpCountText;
    Ref<Image> bpImage;
    Ref<BlueprintDataSO> blueprintData;

    // In place of a car that is still to be downloaded.
    Ref<Image> Picture;
    Ref<Object> DownloadButton;

    Ref<Object> DesignerCarBrandImage;              // the school's own sign, on the cars that one learns in
    Ref<Object> CustOptionsDummyPanel;              // on cars whose looks can be changed
    Ref<Object> BottomButtonsPanel, TopButtonPanel; // make room for the blueprints

    void UpdateVehicleDetails(const DynamicCarProperties& car);
    void UpdateCategoryDetails(VehicleCategory category);
    void SetTestDriveDrivingText() const; // the test drive begins

private:
    void ShowButtons(const DynamicCarProperties& car, bool isHere);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    float speed = 0, health = 0; // 0..1, which the bars glide to
};
