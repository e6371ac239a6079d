// Knows since when the player has had the game.
#pragma once

#include "core/services/binary_date.h"
#include "framework/game/singleton.h"

class DateMaster : public SingletonPersistant<DateMaster>
{
    COMPONENT(DateMaster)

public:
    int interval = 5; // frames between two looks at the clock

    int returnDays() const { return dates::WholeDays(oldDate, currentDate) + 1; } // 1 in the first 24 hours
    static dates::Time FirstLaunch(dates::Time now);                              // kept from then on
    int ConsecutiveDays() const; // since the last day of play that was kept; 0 where none was

private:
    void GameSetup() override;
    void OnFrame() override;

    dates::Time currentDate, oldDate; // now, and the first launch
};
