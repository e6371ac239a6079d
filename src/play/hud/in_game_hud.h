// The pages that introduce a level while its car comes. After the last one the drive begins.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"

class InGameHUD : public Newest<InGameHUD>
{
    COMPONENT(InGameHUD)

public:
    std::vector<Ref<Object>> allPages; // one at least
    Ref<Text> levelNumber;             // on a badge, its parent
    Ref<Button> OkButton;              // leads on, once the car is there
    Ref<Object> OkButtonImage, ProgressBarImage;

    void NextPage();
    void OpenLevelSelect(); // back to the menu

    static inline Event<> shown, read; // to its last page: the drive begins

private:
    void OnStart() override;
    void OnDestroy() override;

    void LevelReady(bool isReady);
    void ShowPage();
    void BeginLevel();

    size_t pageCounter = 0;
};
