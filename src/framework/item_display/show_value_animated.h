// A number on the screen that moves when it changes: the player's coins, a level's score, the time.
//
// The animator gets the trigger Increased or Decreased. Its animation calls UpdateDisplay where the new number is
// to show, and UpdateCompleted at its end. Without an animator the number just changes.
//
//     class ShowStars : public ShowValueAnimated
//     {
//         COMPONENT(ShowStars)
//         int GetLatestValue() override { return LevelManager::Level()->StarsWonCount(); }
//     };
#pragma once

#include "engine/animation/animator.h"
#include "engine/core/component.h"
#include "engine/ui/text.h"
#include "framework/localisation/global_localisation.h"

#include <deque>
#include <string>

namespace framework
{

class ShowValueAnimated : public Component
{
    COMPONENT(ShowValueAnimated)

public:
    // What happens to changes that come while an animation runs.
    enum class UpdateModeType {
        Immediate,  // the animation begins anew
        Aggregated, // the last one follows
        Queued,     // they follow one by one
    };

    Ref<engine::Text> Text;      // none: the one beside it
    std::string LocalisationKey; // of a text with {0} for the number; empty: the number alone
    Ref<engine::Animator> Animator;
    UpdateModeType UpdateMode = UpdateModeType::Aggregated;

    void UpdateDisplay();
    void UpdateCompleted() { isAnimating = false; }

protected:
    virtual int GetLatestValue() = 0;
    // A class that hears of changes tells them here, so that none is left out where two fall into one frame.
    void ValueChanged(int value);
    bool hearsChanges = false;                        // set by such a class
    void OnEnable() override { isAnimating = false; } // an animation ends with its object being switched off
    void OnStart() override;
    void OnFrame() override;

private:
    void Write();
    void ShowNext();

    int shown = 0;
    std::deque<int> next; // values that are still to be shown
    bool isAnimating = false;
    int before = 0; // the value of the last frame
};

}
