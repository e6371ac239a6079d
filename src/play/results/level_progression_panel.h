// After a won lesson: a gift that waits, at most after every other one, or how few lessons are left before the next difficulty.
#pragma once

#include "core/state/modes.h"
#include "engine/ui/text.h"
#include "framework/localisation/global_localisation.h"

class LevelProgrssionPanel : public Component
{
    COMPONENT(LevelProgrssionPanel)

public:
    Ref<Object> CampusChapterPanel, FreeGiftPanel, otherwise; // one of them is shown
    Ref<Object> nextMessage, lastMessage;                     // in the last of them: whether a lesson follows
    Ref<Text> CampusChapterTitle, CampusChapterLevelText;
    Ref<Text> opened;                            // above it: a difficulty that the lesson has opened
    Ref<Object> openedWay;                       // in its place: the button that leads to a part of the game
    std::vector<Ref<Object>> ChapterLevelImages; // of the next difficulty, from SKILLED on
    Ref<Object> ClaimButton, CollectedText;      // before and after the gift was taken

    void GoToOpened() const;

private:
    void OnStart() override;
    void OnFrame() override;
    void LanguageChanged();
    bool TakesTurn() const;
    void ShowOpened() const;
    void ShowRemaining(int lessons, CAMPUSDIFFICULTY next) const;
};
