// Pages of level buttons: one slides out and the next one in. Each world has a page of its own, which others store: the screen
// opens with it.
#pragma once

#include "engine/storage/stored.h"
#include "engine/ui/button.h"

class LevelSelectionAnim : public Component
{
    COMPONENT(LevelSelectionAnim)

public:
    std::vector<Ref<Object>> panels; // each with an Animator of its own
    int currentPanel = 0;            // the one that is shown
    int panelNum = 0;                // the one that was asked for last
    Ref<Button> left, right;
    // Of which world. One for each screen; without any it is the first.
    bool isBasement = false, isCartest = false, isCity = false, isSnow = false, isRain = false, isRoadSigns = false,
         isNewCity1 = false, isNewCity2 = false, isNewCity3 = false;

    static inline bool canSwitch = true; // no page is sliding
    static inline bool swipeenable = false;

    Stored<int> Page() const;

    void OpenPanel(int n);
    void Leftbutton();
    void RightBtn();
    void buttonEnable();

private:
    void OnEnable() override;
    Routine HidePanel(int n);
    void Play(int panel, const char* state) const;
};
