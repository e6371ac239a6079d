// Base of components that do something when an object with a certain tag touches theirs, as a trigger or as a
// solid body. A car with several colliders comes and goes once.
#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/object.h"

#include <string>
#include <vector>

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
        ThisComponent, // for good, also when it is enabled again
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
    enum class Phase { Enter, Within, Exit };

    // For the game's own classes; what the scene lists for the phase has run already.
    virtual void EnterOccurred(Object&) {}
    virtual void StayOccurred(Object&) {}
    virtual void ExitOccurred(Object&) {}

private:
    // Does what the scene lists. False where the phase does not count.
    virtual bool Run(Phase phase, Object& other) = 0;

    void OnTriggerEnter(Collider& other) final;
    void OnTriggerStay(Collider& other) final;
    void OnTriggerExit(Collider& other) final;
    void OnCollisionEnter(const Collision& collision) final;
    void OnCollisionStay(const Collision& collision) final;
    void OnCollisionExit(const Collision& collision) final;

    // A collider that touches this object, or several of its colliders.
    struct Touch
    {
        Ref<Collider> collider;
        int count;
        double seen; // game time; one that is switched off leaves without a word
    };
    void ProcessEnter(Collider* collider, Object& other);
    void ProcessStay(Collider* collider, Object& other);
    void ProcessExit(Collider* collider, Object& other);
    Touch* Find(const Collider* collider);
    bool IsTouchedBy(const Object& body);
    bool Counts(const Object& other) const;
    void SwitchOff();

    std::vector<Touch> touches;
    double lastTriggerTime = -1000, lastWithinTime = 0; // game time
    bool isUsedUp = false;
};

}
