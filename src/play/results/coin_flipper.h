// The coin beside the offer of more coins: three times as many are offered while it turns. Its time runs only while a finger
// can reach the offer, leaves some to read it, and ends with the first tap on it.
#pragma once

#include "engine/animation/animator.h"
#include "engine/core/event.h"
#include "engine/ui/image.h"

enum class FlipModes { LOOP, HOLD }; // one long phase, or two short ones

class CoinFlipper : public Component
{
    COMPONENT(CoinFlipper)

public:
    Ref<Object> offer;
    Ref<Animator> coin;
    Ref<Object> timer; // shows while it runs
    Ref<Image> timerFill;
    Event<> DurationA_Done, TimeOver; // the first phase, where there are two; all of it
    Event<> A_Shown, B_Shown;         // its animation shows the one amount, or the other

    void InitTimer();
    void Stop();
    void Showing_A() const { A_Shown(); }
    void Showing_B() const { B_Shown(); }
    void TimerDone() { isTimerDone = true; }
    float TimeRemaining() const { return remaining; } // seconds; 0 before it begins

private:
    void OnFrame() override;
    bool IsWithinReach() const;
    float TotalDuration() const;

    FlipModes flipMode = FlipModes::LOOP;
    bool isFlipping = false, isDurationADone = false, isTimerDone = false;
    float remaining = 0; // seconds
};
