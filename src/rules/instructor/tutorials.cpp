#include "rules/instructor/tutorials.h"

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/storage/preferences.h"
#include "engine/ui/group.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "vehicle/controls/steering.h"
#include "vehicle/drive/driving_hud.h"

using namespace KRVGameConstants;

SCENE_FIELDS(Tutorialmanager, tutorialObjects, otherObjects, tutorialHands)
SCENE_OPERATIONS(Tutorialmanager, NextStep, FinishStep, TellToSetOff, EnableAll)
SCENE_FIELDS(TutorialTrigger, step)
SCENE_FIELDS(NightTutorial, Instructions, LeftinstructionsText, RightinstructionsText, LeftPanel, RightPanel)
SCENE_NEEDS(NightTutorial, LeftinstructionsText, RightinstructionsText, LeftPanel, RightPanel)
SCENE_OPERATIONS(NightTutorial, Hide, HideNotification, UpdateText)
SCENE_FIELDS(Tutorials, tutorialPages, prevButton, nextButton)
SCENE_NEEDS(Tutorials, prevButton, nextButton)
SCENE_OPERATIONS(Tutorials, ShowNextTutorial, ShowPrevTutorial)
SCENE_FIELDS(ObjectEnableTrigger, action, delay)
SCENE_OPERATIONS(ObjectEnableTrigger, ActionInvoke)

namespace
{

void SetAllActive(const Tutorialmanager::Objects& objects, bool isActive)
{
    for (const auto& object : objects)
        if (object) object->SetActive(isActive);
}

}

bool Tutorialmanager::IsForPlayer() { return IsNewcomer() && !KRVGameConstants::KnowsControls.IsSet(); }

void Tutorialmanager::OnCreate()
{
    Newest::OnCreate();
    Steering::turnedByNewcomer.Add(this, &Tutorialmanager::EndOnceSteered);
}

void Tutorialmanager::OnStart()
{
    isRunning = chapterMode == ChapterMode::Career && CurrentLevelNumber() == 1 && IsForPlayer();
    SetAllActive(otherObjects, !isRunning);
    if (!isRunning) return SetAllActive(tutorialHands, false);
    SetAllActive(tutorialObjects, false);
}

void Tutorialmanager::ShowWithControls(bool on)
{
    if (auto* all = Get<engine::Group>()) all->SetShown(on);
    if (on && isRunning && !tutorialObjects.empty()) tutorialObjects[0]->SetActive(true);
}

void Tutorialmanager::BeltIsOn(bool isEngineOn)
{
    Mark(0, "Done");
    ShowStep(1);
    if (isEngineOn) EngineIsOn();
}

void Tutorialmanager::EngineIsOn()
{
    constexpr float Praise = 3.5f; // seconds
    Mark(1, "Done");
    if (index == 1) CallLater("TellToSetOff", Praise);
}

void Tutorialmanager::NextStep() { ShowStep(index + 1); }

void Tutorialmanager::TellToSetOff() { ShowStep(2); } // nothing, where the car is farther on already

// A step in which a rule was broken gets a cross. The first two are for belt and engine to tick off.
void Tutorialmanager::ShowStep(size_t step)
{
    while (isRunning && index < std::min(step, tutorialObjects.size()))
    {
        const bool hasErred = judge::HasErredSince(deed);
        if (index > 1) Mark(index, hasErred ? "Missed" : "Done");
        if (++index < tutorialObjects.size()) tutorialObjects[index]->SetActive(true);
    }
    if (KnowsControls.IsSet()) HideHands(); // the zone may have switched one on
}

void Tutorialmanager::FinishStep(int step)
{
    if (index != static_cast<size_t>(step)) return;
    judge::HasErredSince(deed); // what went wrong before is forgiven
    NextStep();
}

void Tutorialmanager::Mark(size_t step, const char* as) const
{
    if (!isRunning || step >= tutorialObjects.size()) return;
    if (Object* mark = tutorialObjects[step]->Find(as)) mark->SetActive(true);
}

// Whoever steers before it is asked for still reads what comes next.
void Tutorialmanager::EndOnceSteered()
{
    if (index + 1 >= tutorialObjects.size()) EnableAll();
}

void Tutorialmanager::HideHands() { SetAllActive(tutorialHands, false); }

void Tutorialmanager::EnableAll()
{
    if (!std::exchange(isRunning, false)) return;
    SetAllActive(tutorialObjects, true);
    SetAllActive(otherObjects, true);
    SetAllActive(tutorialHands, false);
    for (TutorialTrigger* zone : FindComponents<TutorialTrigger>()) zone->Owner().SetActive(false);
    if (const auto hud = DrivingHud::Instance()) hud->UpdateBrakeButton();
}

void TutorialTrigger::OnStart()
{
    if (!Tutorialmanager::IsForPlayer()) Owner().SetActive(false);
}

void TutorialTrigger::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other)) return;
    if (const auto tutorial = Tutorialmanager::Instance()) step > 0 ? tutorial->ShowStep(step) : tutorial->NextStep();
    Owner().SetActive(false);
}

// ---- At night

Object& NightTutorial::Panel() const { return CurrentDrivingType == DrivingType::LEFTHAND ? *LeftPanel : *RightPanel; }

void NightTutorial::OnStart()
{
    LeftPanel->SetActive(false); // by day too, or a pause would end what was never shown
    RightPanel->SetActive(false);
    if (nightTutorialDone || !isNightScene()) return Owner().SetActive(false);
    Write(0);
}

void NightTutorial::Write(size_t tip)
{
    if (tip >= Instructions.size()) return;
    for (const auto& text : {LeftinstructionsText, RightinstructionsText}) text->SetText(Instructions[tip].GetValue());
}

void NightTutorial::HideDelay()
{
    constexpr float ToRead = 4; // seconds
    CallLater("Hide", ToRead);
}

void NightTutorial::Hide()
{
    if (Panel().IsSwitchedOn()) HideNotification(); // a pause before them ends no tips
}

void NightTutorial::HideNotification()
{
    nightTutorialDone = true;
    Panel().SetActive(false);
}

void NightTutorial::Display()
{
    if (!nightTutorialDone) Panel().SetActive(true);
}

void NightTutorial::UpdateText()
{
    if (nightTutorialDone) return;
    Write(++textCounter);
    if (textCounter == 2) HideDelay();
    if (textCounter > 2) Hide();
}

// ---- Pages

void Tutorials::Show(int page)
{
    const int last = static_cast<int>(tutorialPages.size()) - 1;
    counter = std::clamp(page, 0, std::max(last, 0));
    for (int i = 0; i <= last; ++i) tutorialPages[i]->SetActive(i == counter);
    prevButton->SetInteractable(counter > 0);
    nextButton->SetInteractable(counter < last);
}

// ---- Hints

void ObjectEnableTrigger::OnStart()
{
    if (delay > 0) CallLater("ActionInvoke", delay);
}

void ObjectEnableTrigger::OnTriggerEnter(Collider& other)
{
    if (IsPlayerCar(other)) ActionInvoke();
}
