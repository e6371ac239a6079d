// Base of components that do something when an object with a certain tag touches theirs, as a trigger or as a
// solid body.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/object.h"

#include <string>

namespace framework
{

// For wiring in scenes: the object that it is about.
using SceneObjectEvent = Event<Object*>;

class ContactReaction : public Component
{
    COMPONENT(ContactReaction)

public:
    enum class DisableAfterUseType {
        None,
        ThisComponent, // for good, whoever enables it again
        GameObject,
        Colliders // all of the object
    };

    std::string CollidingTag = "Player"; // only objects with this tag count
    float Interval = 0;                  // seconds of game time from one entry to the next that counts
    DisableAfterUseType DisableAfterUse = DisableAfterUseType::None; // what an entry switches off
    bool OnlyWhenLevelRunning = true;
    bool ProcessWithin = false; // whether objects that stay count
    float RunInterval = 0;      // seconds from an entry or a stay to the next stay that counts

protected:
    virtual void EnterOccurred(Object& other) = 0;
    virtual void StayOccurred(Object& other) = 0;
    virtual void ExitOccurred(Object& other) = 0;

private:
    void OnTriggerEnter(Collider& other) final;
    void OnTriggerStay(Collider& other) final;
    void OnTriggerExit(Collider& other) final;
    void OnCollisionEnter(const Collision& collision) final;
    void OnCollisionStay(const Collision& collision) final;
    void OnCollisionExit(const Collision& collision) final;

    void ProcessEnter(Object& other);
    void ProcessStay(Object& other);
    void ProcessExit(Object& other);
    bool Counts(const Object& other) const;
    void SwitchOff();

    double lastTriggerTime = -1000, lastWithinTime = 0; // game time
    bool isUsedUp = false;
};

}
