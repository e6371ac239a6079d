// Where the player's car begins a level: the first of its slots. The others line up with it.
#pragma once

#include "framework/game/newest.h"

class AllCarsContainer : public Newest<AllCarsContainer>
{
    COMPONENT(AllCarsContainer)

public:
    std::vector<Ref<Object>> allCars; // the slots, 11 at most

private:
    void OnCreate() override;
};
