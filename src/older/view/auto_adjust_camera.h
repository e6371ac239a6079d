// Frames a car on show, so that it fills the picture whatever its length and height, and may go around it then.
//
// Stands beside a Camera. The object above tilts, and the one above that turns around the car.
#pragma once

#include "engine/core/math.h"
#include "framework/game/newest.h"

class AutoAdjustCamera : public Newest<AutoAdjustCamera>
{
    COMPONENT(AutoAdjustCamera)

public:
    Ref<Object> CarSpawnPoint;             // the car below it is framed where no CarShowcase is open
    float margin = 1;                      // how much of the picture is left around the car
    float heightFactor = 0;                // metres that the camera stands below the car's roof, from half its height
    float rotationFactor = 0;              // how far it looks down
    float distanceMultiplier = 1;          // for screens that are nearly square
    float minAspect = 2, maxAspect = 2.5f; // limits to which length / height of a car is taken
    bool rotateAround = false;
    float speed = 10; // degrees per second around the car

private:
    void OnStart() override;
    void OnFrame() override;
    Routine Settle();

    // What there is to frame: a car of middling size, until one is known.
    struct Subject
    {
        float aspect = 3.3f, length = 8.8f, halfHeight = 0.5f;
    };
    Subject FindSubject();
    float FieldOfView() const;

    Object& Tilt() const { return *Owner().Parent(); }
    Object& Turn() const { return *Tilt().Parent(); }

    Vector3 InitialCamRot{0}; // of the tilt, degrees
    bool adjusted = false;    // the car fills the picture
};
