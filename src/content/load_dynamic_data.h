// Gives a new player something to start with, once the values from outside are there.
#pragma once

#include "framework/game/singleton.h"

class LoadDynamicData : public SingletonPersistant<LoadDynamicData>
{
    COMPONENT(LoadDynamicData)

private:
    void OnEnable() override;
    void GrantStartingBalances();
};
