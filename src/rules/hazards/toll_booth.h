// A barrier that opens once the toll is paid, and at once for the city's cars.
#pragma once

#include "city/road_graph.h"
#include "engine/animation/animator.h"
#include "engine/core/event.h"
#include "engine/physics/collider.h"
#include "framework/dialogs/dialog_instance.h"

class TollBooth_Trigger : public Component
{
    COMPONENT(TollBooth_Trigger)

public:
    std::vector<Ref<Animator>> allTollBoothAnimators; // with the triggers "OpenGate" and "CloseGate"
    int toll = 10;                                    // coins; free for a player with fewer
    bool isTollPaid = false;
    Event<> pays; // the player, who sees where the coins go before the barrier moves

    void LetGo();

private:
    void OnFrame() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Paid();
    bool IsThrough() const; // the player
    void AskToTheWindow();
    bool LetsOthersThrough();

    Ref<framework::DialogInstance> popup;
    city::LanePlace window; // beside the booth
    bool isOpen = false;
    float waits = 0; // seconds for which the player has stood before the window
};
