// The offer of three times the coins: how long it stands, and what it pays.

#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "engine/ui/interface.h"
#include "play/results/coin_flipper.h"
#include "play/results/interim_screen.h"
#include "support/purse_test.h"
#include "support/texts.h"

using namespace KRVGameConstants;

namespace
{

class CoinFlipperTest : public PurseTest
{
protected:
    // Until its time begins: the stars have landed.
    void Offer()
    {
        InterimScreen::MultiplierCounter = 0;
        drive::EarnedCoins(100, 0, 1);
        drive::Rated(3);
        LastPlayedLevelNo = 3; // the first with scratch cards
        scenes::Load("InterimScreen");
        Seconds(0.5f);
        const auto& coin = *FindObject("/Result/Offer/Coins/ThreeTimes")->Get<CoinFlipper>();
        for (int i = 0; i < 1000 && coin.TimeRemaining() <= 0; ++i) Frames(1);
    }
};

}

TEST_F(CoinFlipperTest, ThreeTimesBecomeTwiceAfterAWaitThatTakesTurns)
{
    for (const float seconds : {8.0f, 11.0f, 8.0f})
    {
        Offer();
        Seconds(seconds - 0.3f);
        EXPECT_TRUE(Says("Result.ThreeTimes"));
        Seconds(0.5f);
        EXPECT_TRUE(Says("Result.Twice"));
        EXPECT_TRUE(ui::Shows("200"));
    }
}

TEST_F(CoinFlipperTest, ATapHoldsTheOfferAndNoTimeRunsBehindAnotherScreen)
{
    Offer();
    Press("/Crates/Shown/ScratchCard/Open");
    Seconds(8);
    Press("/ScratchCard/Setup/Close");
    EXPECT_TRUE(Says("Result.ThreeTimes"));
    EXPECT_TRUE(ui::Shows("See an ad: +200"));
    const Balances before = Owned();
    Press("/Result/Offer/Coins/Watch");
    Seconds(8);
    WatchVideo();
    EXPECT_EQ(Owned()[0], before[0] + 200) << "the first hundred is in the purse already";
}
