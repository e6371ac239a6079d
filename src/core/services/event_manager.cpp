#include "core/services/event_manager.h"

SCENE_FIELDS(EventManager)

GameEvent::GameEvent()
{
    for (Event<>* event :
         {&ContinueGame, &NextGame, &ReTryGame, &RePlayGame, &ReTryGameWithNewCar, &PauseGame, &ResumeGame})
        event->Clear();
}

void EventManager::OnEnable()
{
    ToggleHUD.Clear();
    ToggleLight.Clear();
    ShowPopUp.Clear();
    VideoForFDUnlockEvent.Clear();
    GameEvent();
}
