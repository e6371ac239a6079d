// A card of the hub: the stars of its chapter or, while that is locked, how many open it. There are three kinds: the lessons,
// which are always open; the free drive, which has no stars; and all others.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/text.h"
#include "framework/items/level.h"

class ChapterStatus : public Component
{
    COMPONENT(ChapterStatus)

public:
    std::string unlockKey; // stored as 1 once it is open
    bool isLicence = false;
    int Stars_achived = 0, totalStarsForThisChapter = 60, stars_required = 0;
    std::vector<GameMode> lessons;        // whose stars are counted, in place of the first two numbers
    std::vector<Ref<Text>> lockcondition; // the stars; the line that says how many open it
    Ref<Object> lockImage, starImage, lockStar, lockStatus, toast, blip;
    int _totalstars = 0; // older scenes set it

    Event<> locked, reached, open; // a tap while stars are missing, once there are enough, and when it is open

    void Tap();
    void Refresh(); // it was opened just now
    Routine showtoast(float seconds);
    void HideToast();

private:
    void OnStart() override { Refresh(); }
    bool IsOpen() const;
    void CountStars();
    void Write(size_t line, const std::string& text) const;

    bool isToastUp = false;
};
