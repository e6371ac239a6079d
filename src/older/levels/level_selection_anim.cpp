/*
 * Slides between pages of level buttons, one slide at a time. panelNum is the page that is wanted
 * and currentPanel the one that is shown; they may differ while canSwitch is false. HidePanel ends
 * a slide and opens the wanted page if it has changed meanwhile.
 */
#include "older/levels/level_selection_anim.h"

#include "engine/animation/animator.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"

SCENE_FIELDS(LevelSelectionAnim, panels, currentPanel, panelNum, left, right, isBasement, isCartest, isCity, isSnow,
             isRain, isRoadSigns, isNewCity1, isNewCity2, isNewCity3)
SCENE_NEEDS(LevelSelectionAnim, left, right)
SCENE_OPERATIONS(LevelSelectionAnim, OpenPanel, Leftbutton, RightBtn, buttonEnable)

Stored<int> LevelSelectionAnim::Page() const
{
    // The order makes the key: isBasement at place 0 gives "status2", isNewCity3 at place 8 gives
    // "status10". Moving an entry would let a screen read another world's page.
    const bool worlds[]{isBasement,  isCartest,  isCity,     isSnow,    isRain,
                        isRoadSigns, isNewCity1, isNewCity2, isNewCity3}; // "status2" to "status10"
    const auto world = std::ranges::find(worlds, true);
    return {world == std::end(worlds) ? "status" : fmt::format("status{}", world - worlds + 2), 0};
}

void LevelSelectionAnim::OnEnable()
{
    canSwitch = true; // the last screen may have gone while a page was sliding
    if (panels.empty()) return buttonEnable();
    // The stored page may lie beyond the panels this screen has.
    panelNum = Clamp<int>(Page(), 0, std::ssize(panels) - 1);
    OpenPanel(panelNum);
}

void LevelSelectionAnim::OpenPanel(int n)
{
    if (n != currentPanel && canSwitch)
    {
        canSwitch = false;
        const int old = std::exchange(currentPanel, n);
        panels.at(n)->SetActive(true);
        Play(old, n > old ? "slideOutLeft" : "SlideOutRight");
        Play(n, n > old ? "slideInRight" : "slideInLeft");
        StartRoutine(HidePanel(old));
    }
    buttonEnable();
}

// What was asked for while it slid comes now.
Routine LevelSelectionAnim::HidePanel(int n)
{
    co_await Seconds(0.3f);
    swipeenable = true;
    // Hidden before OpenPanel, which may have to show this very page again. Two more presses
    // during a slide from 0 to 1 make panelNum 3, and the next slide goes straight from 1 to 3.
    panels.at(n)->SetActive(false);
    canSwitch = true;
    OpenPanel(panelNum);
}

void LevelSelectionAnim::Play(int panel, const char* state) const
{
    if (auto* animator = panels[panel]->Get<Animator>()) animator->Play(state);
}

void LevelSelectionAnim::Leftbutton()
{
    if (panelNum > 0) OpenPanel(--panelNum);
}

void LevelSelectionAnim::RightBtn()
{
    if (panelNum >= std::ssize(panels) - 1) return;
    log::Info("next panel");
    OpenPanel(++panelNum);
}

void LevelSelectionAnim::buttonEnable()
{
    // Without panels both are off, as 0 > 0 and 0 < -1 are false.
    left->SetInteractable(currentPanel > 0);
    right->SetInteractable(currentPanel < std::ssize(panels) - 1);
}
