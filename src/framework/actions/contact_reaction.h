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
using SceneObjectEvent = engine::Event<engine::Object*>;

class ContactReaction : public engine::Component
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
    virtual void EnterOccurred(engine::Object& other) = 0;
    virtual void StayOccurred(engine::Object& other) = 0;
    virtual void ExitOccurred(engine::Object& other) = 0;

private:
    void OnTriggerEnter(engine::Collider& other) final;
    void OnTriggerStay(engine::Collider& other) final;
    void OnTriggerExit(engine::Collider& other) final;
    void OnCollisionEnter(const engine::Collision& collision) final;
    void OnCollisionStay(const engine::Collision& collision) final;
    void OnCollisionExit(const engine::Collision& collision) final;

    void ProcessEnter(engine::Object& other);
    void ProcessStay(engine::Object& other);
    void ProcessExit(engine::Object& other);
    bool Counts(const engine::Object& other) const;
    void SwitchOff();

    double lastTriggerTime = -1000, lastWithinTime = 0; // game time
    bool isUsedUp = false;
};

}
