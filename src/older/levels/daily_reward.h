// Over the older level select, once a day in the first month: the gifts are worth a look. "DailyReward" is its scene, which goes by
// itself.
#pragma once

#include "engine/core/component.h"
#include "engine/storage/stored.h"

class DailyReward : public Component
{
    COMPONENT(DailyReward)

public:
    static constexpr int Days = 30;
    static inline Stored<int> currentDay{"currentDay", 0}; // the last one on which it showed, from the first launch on

    Ref<Object> window;

    void Later();
    void OpenGifts();

private:
    void OnStart() override;
};
