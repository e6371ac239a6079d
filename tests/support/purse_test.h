// Something is collected, and the purse gains: also where the game is killed right after it.
#pragma once

#include "economy/currency.h"
#include "engine/ui/interface.h"
#include "engine/ui/text.h"
#include "support/after_crash.h"
#include "support/new_game_test.h"

class PurseTest : public NewGameTest
{
protected:
    using Balances = std::array<int, 3>; // coins, blueprints, keys

    void Press(const std::string& element)
    {
        ASSERT_TRUE(ui::Press(element)) << element;
        Frames(2);
    }
    void WatchVideo()
    {
        for (int i = 0; i < 100 && !services.ads.onScreen; ++i) Seconds(0.2f); // the next one has to be found
        services.ads.WatchVideo();
        Seconds(0.2f);
    }

    static Balances Owned()
    {
        return {CurrencyOf(PriceOptions::COINS)->Balance(), CurrencyOf(PriceOptions::BLUEPRINTS)->Balance(),
                CurrencyOf(PriceOptions::KEYS)->Balance()};
    }
    // Of somebody whose game is killed right now.
    static Balances OwnedAfterCrash() { return AfterCrash(&Owned); }
    static int Number(const std::string& text) { return std::stoi(FindObject(text)->Get<Text>()->text); }
};
