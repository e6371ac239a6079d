// What a newcomer is shown in the first lesson, one thing after the other, and in the first drive at night.
#pragma once

#include "engine/physics/collider.h"
#include "engine/storage/stored.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "framework/localisation/localisable.h"

// The steps of the first lesson. The first two are the belt and the engine, which lead on to the next one, and so
// do zones along the way; they end as soon as the player steers in the last one.
class Tutorialmanager : public framework::Newest<Tutorialmanager>
{
    COMPONENT(Tutorialmanager)

public:
    using Objects = std::vector<Ref<Object>>;
    Objects tutorialObjects; // the steps, switched off in the scene; one that was shown stays
    Objects otherObjects;    // of the level, hidden until it ends
    Objects tutorialHands;   // point at controls until then

    static bool IsForPlayer(); // a new one, with the controls that the game began with

    void ShowWithControls(bool on); // the first time, it begins
    void BeltIsOn(bool isEngineOn);
    void EngineIsOn();
    void NextStep();
    void TellToSetOff();
    void ShowStep(size_t step); // and those before it
    void FinishStep(int step);  // if it is the last one that is shown: done, whatever went wrong before
    void HideHands();           // the controls that they point at have been changed
    void EnableAll();           // ends it

private:
    void OnCreate() override;
    void OnStart() override;

    void Mark(size_t step, const char* as) const; // by a child of it
    void EndOnceSteered();

    bool isRunning = false;
    size_t index = 0;
    size_t deed = 0; // the last one before the step that was shown last
};

class TutorialTrigger : public Component
{
    COMPONENT(TutorialTrigger)

public:
    int step = 0; // that is shown from here on, counted from 0; 0: the next one

private:
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
};

// Tips for the first level at night, beside the lamps' button. They go soon, and for good.
class NightTutorial : public framework::Newest<NightTutorial>
{
    COMPONENT(NightTutorial)

public:
    static inline Stored<bool> nightTutorialDone{"nightTutorialDone", false};

    std::vector<LocalisableText> Instructions;
    Ref<Text> LeftinstructionsText, RightinstructionsText; // for either hand
    Ref<Object> LeftPanel, RightPanel;

    void HideDelay();
    void Hide();
    void HideNotification(); // the panel's own button
    void Display();
    void UpdateText(); // the next one

private:
    void OnStart() override;
    Object& Panel() const;
    void Write(size_t tip);

    size_t textCounter = 0;
};

// Pages to leaf through.
class Tutorials : public Component
{
    COMPONENT(Tutorials)

public:
    std::vector<Ref<Object>> tutorialPages;
    Ref<Button> prevButton, nextButton;

    void ShowNextTutorial() { Show(counter + 1); }
    void ShowPrevTutorial() { Show(counter - 1); }

private:
    void OnStart() override { Show(0); }
    void Show(int page);

    int counter = 0;
};

// Raises an event when the player's car comes, and once after a while: for hints.
class ObjectEnableTrigger : public Component
{
    COMPONENT(ObjectEnableTrigger)

public:
    Event<> action;
    float delay = 10; // seconds; 0: only when the car comes

    void ActionInvoke() { action(); }

private:
    void OnStart() override;
    void OnTriggerEnter(Collider& other) override;
};
