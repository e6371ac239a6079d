// Counts a race down once its introduction has been read: 3, 2, 1, Go!! Both drivers wait for it.
#pragma once

#include "engine/audio/audio.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"

class CountDownTimer : public Newest<CountDownTimer>
{
    COMPONENT(CountDownTimer)

public:
    int Count = 3; // the next number
    Ref<Text> CounterText;
    Ref<Object> Panel;
    Ref<AudioSource> counted, started; // the sounds of a number, and of the start

    void InitCountDown();

private:
    void OnCreate() override;
    Routine StarCountDown();
};
