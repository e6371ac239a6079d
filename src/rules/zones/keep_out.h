// Places that nobody may drive into: a closed lane, the wrong end of a street, a line where one has to wait. A new rule is a
// template with one of these, and its texts: assets/resources/README.md.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/sprite.h"
#include "framework/localisation/localisable.h"
#include "rules/zones/judge.h"

class VehicleControl;

// Judges once when the player drives into it, unless he comes through an Entry, or an Excuse beside it lets him.
class KeepOut : public Component
{
    COMPONENT(KeepOut)

public:
    judge::Rule rule = judge::Rule::Lane; // the kind of mistake
    LocalisableText message;              // what the instructor says
    Ref<engine::Sprite> sign; // beside it in the result. None: that of its situation, or of all such mistakes
    bool judgesAgain = false; // each time
    Event<> broken;           // not in the free drive

    void Judge(); // whoever has driven in
    virtual void Break();
    virtual bool IsAtLight() const { return rule == judge::Rule::Lights; }
    void JudgeAnew() { hasJudged = isInEntry = false; } // a car that was put back, and is in no entry

protected:
    void OnTriggerEnter(Collider& other) override;

private:
    friend class Entry;

    bool hasJudged = false;
    bool isInEntry = false;
};

// On a trigger below it, which reaches beyond it: through there, driving in is right.
class Entry : public Component
{
    COMPONENT(Entry)

public:
    bool isForOncoming = false; // only: others come out of the lane beside it

private:
    void OnTriggerEnter(Collider& other) override;
    void
    OnTriggerExit(Collider& other) override; // whoever rolls back a little from the end of his street is still in it

    KeepOut* Zone() const;
};

// Beside it, on the same object: who may drive in all the same. excuses.h has them.
class Excuse : public Component
{
    COMPONENT(Excuse)

public:
    virtual bool Holds(VehicleControl& car) = 0; // asked as he drives in
};
