// Events that one scene raises and another hears.
#pragma once

#include "engine/core/event.h"
#include "framework/game/singleton.h"

// What becomes of the running game.
struct GameEvent
{
    static inline Event<> ContinueGame, NextGame, ReTryGame, RePlayGame, ReTryGameWithNewCar, PauseGame, ResumeGame;

    GameEvent(); // drops all listeners
};

enum class PopUpMsg { NoInternet, NeedInternet, NoVideoAvailable };
using PopUpEvent = Event<PopUpMsg>;

class EventManager : public SingletonPersistant<EventManager>
{
    COMPONENT(EventManager)

public:
    static inline Event<bool> ToggleHUD, ToggleLight;
    static inline PopUpEvent ShowPopUp;
    static inline Event<> VideoForFDUnlockEvent;

private:
    void OnEnable() override; // drops all listeners
};
