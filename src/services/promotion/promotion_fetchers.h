// Fetch the pictures of other games once the values from outside are there: those of the menu's tab, and those after a level.
#pragma once

#include "framework/game/singleton.h"

class DynamicAlsoPlay : public SingletonPersistant<DynamicAlsoPlay>
{
    COMPONENT(DynamicAlsoPlay)

public:
    void FetchAlsoPlay();

private:
    void GameSetup() override;
};

class KRVPoGocaching : public SingletonPersistant<KRVPoGocaching>
{
    COMPONENT(KRVPoGocaching)

public:
    void CheckForPoGo();

private:
    void GameSetup() override;
};
