// Measures how smoothly the game runs for its players.
#pragma once

#include "framework/game/singleton.h"

class PerformanceTunerManager : public SingletonPersistant<PerformanceTunerManager>
{
    COMPONENT(PerformanceTunerManager)

public:
    // Loads the scene and takes the time.
    Routine RecordLoadingTime(std::string name);

private:
    void OnStart() override;
    void Annotate(Scene& loaded);
};
