// Zones in which the player's car may stay for a while only. They judge once a visit.
#pragma once

#include "engine/animation/animator.h"
#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/localisation/localisable.h"
#include "vehicle/drive/notice.h"

class TimedZone : public Component
{
    COMPONENT(TimedZone)

public:
    float waitTime = 2; // seconds
    bool startTimer = false;
    bool isTriggered = false; // has judged
    float timer = 0;          // seconds since it was started

protected:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    virtual void CarCame() { startTimer = true; }
    virtual bool MayLeave() const { return true; } // else time stands still
    Notice WhileInside(const LocalisableText& text);

private:
    void OnFrame() override;
    virtual void TimeIsUp() = 0;
};

// Behind a truck: says so at once, and again to a car that is still there after a while, which may have broken a rule.
class NoZoneTrigger : public TimedZone
{
    COMPONENT(NoZoneTrigger)

public:
    LocalisableText reason = LocalisableText::CreateLocalised("Rules.TruckDistance");
    bool costsStar = false; // after the while; else it warns twice

private:
    bool MayLeave() const override;
    void CarCame() override;
    void TimeIsUp() override;

    bool isWarned = false; // on this visit
};

// Shows the time that is left. A scene event starts it.
class LoadingZone : public TimedZone
{
    COMPONENT(LoadingZone)

public:
    LocalisableText reason = LocalisableText::CreateLocalised("Rules.LoadingZone");
    bool costsStar = false; // else it only warns
    Ref<Object> TimerPanel;
    Ref<Text> timeRemaining; // whole seconds
    Ref<Image> timeRingFill;

    void StartTimer();

private:
    void OnStart() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void CarCame() override {}
    bool MayLeave() const override;
    void TimeIsUp() override;
};

class EmergencySignal : public TimedZone
{
    COMPONENT(EmergencySignal)

public:
    LocalisableText Reason;
    bool costsStar = false; // else it only warns
    Event<> OnBreakingSignal;

private:
    bool MayLeave() const override;
    void TimeIsUp() override;
};
