// Cameras that take a photo of a broken rule. The game stands still while the player looks at it.
#pragma once

#include "engine/physics/collider.h"
#include "framework/localisation/localisable.h"
#include "rules/zones/traffic_signal.h"

// A car that drives into the zone too fast is photographed in slow motion, once; one that never was is praised as it leaves the zone.
class PhotoEnforced_Trigger : public Component
{
    COMPONENT(PhotoEnforced_Trigger)

public:
    int allowedSpeedLimit = 50; // the number on the sign
    bool isSpeedMaintained = false;
    LocalisableText ReasonMessage, FollowedMessage;
    Ref<Object> SpeedCam;       // has the camera that shows the photo
    float Capturedelay = 0.1f;  // seconds of the slowed game until the photo
    float SlowTimeScale = 0.2f; // until then

    void ScreenshotEffect(); // takes the photo

private:
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Seen();

    bool isCaught = false;
};

// At a traffic light: the event of a broken rule calls ScreenshotEffect. Those of the city do so by themselves.
class ShowPhotoEnforcedPopup : public Component
{
    COMPONENT(ShowPhotoEnforcedPopup)

public:
    Ref<Object> SpeedCam;
    float delay = 1;                 // seconds
    float reach = 0;                 // metres to the stop line of a light of the city, if it belongs to one
    LocalisableText FollowedMessage; // said there, instead of what the light says, to whoever goes at green

    void ScreenshotEffect() { CallLater("ShowPopUp", delay); }
    void ShowPopUp();

private:
    void OnStart() override;
    void Seen();

    Ref<TrafficSignalTrigger> red; // of that light
};
