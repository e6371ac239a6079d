// Some devices ask the player whether advertisers may follow them from one app to the next. There the game first says
// itself why that would help; elsewhere nothing of this shows.
#pragma once

#include "engine/core/event.h"
#include "framework/dialogs/dialog_instance.h"

enum class ATTPrimerState { Show, Accepted, Denied };
enum class ATTPrimerSource { GDPR, Settings, GameOver }; // where it is shown

// Stands beside the dialog that it shows: Dialog/TrackingPrimer.
class AppTrackingTransparencyApplication : public Component
{
    COMPONENT(AppTrackingTransparencyApplication)

public:
    ATTPrimerSource Source = ATTPrimerSource::GameOver;

    static inline bool IsValidVersion = false; // set by a port to a device that asks

    static bool IsCompleted(); // the player has allowed it, or was asked often enough
    bool CanShow() const;
    void InitATT(); // asks, where it is time to
    void NotifyATTController(ATTPrimerState answer);

    Event<bool> toggled; // the question is open, or was answered: for a scene that shows it in its own way

private:
    void Answered(DialogInstance& dialog);
    void Tell(const char* action, const char* button = "") const;
};
