// The lights of a railway crossing. The trains' animation or an event of the scene switches them; crossing at red is judged
// by a zone of its own.
#pragma once

#include "engine/render/mesh_renderer.h"

class TrainSignal_Trigger : public Component
{
    COMPONENT(TrainSignal_Trigger)

public:
    std::vector<Ref<Object>> RedSignalObjects, GreenSignalObjects;

    void RedSignalOn(int isOn); // 1: on
    void GreenSignalOn(int isOn);
    void EnableObject(Object* target);
    void DisableObject(Object* target);
};

// What the driver's display shows of it.
class TrafficLightTrain : public Component
{
    COMPONENT(TrafficLightTrain)

public:
    // Lamps. Most crossings have no green one, and are free while the red one is dark.
    Ref<Object> redSignal, greenSignal;

    bool IsRed() const { return redSignal && redSignal->IsActive(); }
    bool IsGreen() const { return greenSignal ? greenSignal->IsActive() : !IsRed(); }
};
