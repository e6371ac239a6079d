// Stands on the road where the player wants to go, until the car arrives.
#pragma once

#include "engine/audio/audio.h"
#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "framework/game/newest.h"

class VehicleControl;

class MinimapDestinationPointer : public Component
{
    COMPONENT(MinimapDestinationPointer)

public:
    Ref<AudioSource> ASource;
    std::vector<Ref<Image>> m_Render; // take the colour of the player
    float distance = 30;              // metres at which the car has arrived
    bool waitsForStop = false;        // it has to stand there: somebody gets in

    void SetColor(Color color);

    static inline Event<> arrived; // the destination is forgotten after that

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
    bool MayArrive(const VehicleControl& car) const;
    void Arrive();
};

// Tells the player about the arrival.
class DestinationReachedNotification : public Newest<DestinationReachedNotification>
{
    COMPONENT(DestinationReachedNotification)

public:
    Ref<Object> notificationPanel;

    void DisableNotification(); // hides it after a while

private:
    Routine Disable();
};
