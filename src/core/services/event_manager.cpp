#include "core/services/event_manager.h"

#include "engine/core/log.h"

SCENE_FIELDS(EventManager)

namespace
{
// This drops the listeners of before, which must not go unnoticed.
template <class Event>
void Silence(Event& event, const char* name)
{
    if (event.HasHandlers()) log::Warning("{} had listeners, which no longer hear it", name);
    event.Clear();
}
}

GameEvent::GameEvent()
{
    for (const auto& [event, name] : {std::pair(&ContinueGame, "ContinueGame"), std::pair(&NextGame, "NextGame"),
                                      std::pair(&ReTryGame, "ReTryGame"), std::pair(&RePlayGame, "RePlayGame"),
                                      std::pair(&ReTryGameWithNewCar, "ReTryGameWithNewCar"),
                                      std::pair(&PauseGame, "PauseGame"), std::pair(&ResumeGame, "ResumeGame")})
        Silence(*event, name);
}

void EventManager::OnEnable()
{
    Silence(ToggleHUD, "ToggleHUD");
    Silence(ToggleLight, "ToggleLight");
    Silence(ShowPopUp, "ShowPopUp");
    Silence(VideoForFDUnlockEvent, "VideoForFDUnlockEvent");
    GameEvent();
}
