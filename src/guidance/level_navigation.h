// Leads the driver through a level, from the start of the drive: to the goal that is next, or to one fixed place.
#pragma once

#include "framework/game/newest.h"

class LevelNavigation : public Newest<LevelNavigation>
{
    COMPONENT(LevelNavigation)

public:
    Ref<Object> Destination; // none: the level's current goal

    void StartNavigation();
    void StopNavigation();
    void EndNavigation();                         // for the rest of the drive
    void LeadToGoals() { Destination = nullptr; } // no longer to the fixed place

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    Routine KeepGuiding();
    Object* Goal() const;
    const Object* GoalAfter(const Object& goal) const;
    bool IsParking() const;

    Ref<Object> guidedTo;
    bool hasEnded = false;
};
