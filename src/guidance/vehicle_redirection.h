// Watches whether a vehicle drives towards one fixed place, and says so in a text. A scene starts it by the manager's
// operations; no level needs it.
#pragma once

#include "engine/core/assets.h"
#include "engine/ui/text.h"
#include "guidance/tracker.h"

class VehicleRedirectionModel : public DataAsset, public Tracker::TrackerModel
{
    SCENE_CLASS(VehicleRedirectionModel)

public:
    static constexpr const char* ResourcePath = "VehicleRedirectionModel";
    float targetDistanceMargin = 10; // metres within which it has arrived

    void SetCurrentPosition(Vector3 position) override;
};

class VehicleRedirectionView : public Component
{
    COMPONENT(VehicleRedirectionView)

public:
    Ref<Text> RedirectionStatus;
    Ref<Object> vehicleTransform;
    Ref<VehicleRedirectionModel> model;

private:
    void OnFrame() override;
};

// Off its way for too long, the vehicle is simply watched anew.
class VehicleRedirectionController : public Tracker::TrackerController
{
public:
    explicit VehicleRedirectionController(VehicleRedirectionModel& model);
};

class VehicleRedirectionManager : public Component
{
    COMPONENT(VehicleRedirectionManager)

    std::unique_ptr<VehicleRedirectionModel> model;

public:
    static VehicleRedirectionManager& Instance(); // makes one

    void Init(); // once; until then the others do nothing
    void SetVehicle(Object* vehicleTransform);
    void SetTarget(Object* target); // where it stands now
    void StartTracking();
    void StopTracking();

private:
    static inline Ref<VehicleRedirectionManager> instance;
    Ref<VehicleRedirectionView> view;
    std::unique_ptr<VehicleRedirectionController> controller;
};
