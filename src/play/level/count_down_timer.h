// Counts a race down once its introduction has been read: 3, 2, 1, Go!! Both drivers wait for it, and a film shows them; a tap
// ends that, and the player may put the belt on meanwhile. At the race's end it says so, as large.
#pragma once

#include "engine/audio/audio.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "framework/localisation/localisable.h"

class CountDownTimer : public Newest<CountDownTimer>
{
    COMPONENT(CountDownTimer)

public:
    int Count = 3;              // the next number
    Ref<Text> CounterText, End; // the numbers, and at the race's end
    Ref<Object> Panel;
    Ref<Object> beforeStart; // what the player may do meanwhile
    LocalisableText finishText;
    Ref<AudioSource> counted, started; // the sounds of a number, and of the start

    void InitCountDown();
    void EndFilm();   // and counts on from 1
    Routine Finish(); // comes back when the player has seen it

private:
    void OnCreate() override;
    Routine StarCountDown();
};
