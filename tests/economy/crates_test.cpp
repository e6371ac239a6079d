// What crates hold, over many of them.

#include "core/state/remote_values.h"
#include "economy/crates/crate_prizes.h"
#include "economy/random_range.h"
#include "support/engine_test.h"

#include <map>

using namespace KRVGameConstants;

namespace
{

using CratesTest = EngineTest;
using Shares = std::map<std::pair<PriceOptions, int>, double>; // percent

void ExpectShares(const Shares& expected, const std::function<Amount()>& draw)
{
    constexpr int Draws = 20000;
    Shares drawn;
    for (int i = 0; i < Draws; ++i)
    {
        const Amount prize = draw();
        drawn[{prize.currency, prize.count}] += 100.0 / Draws;
    }
    EXPECT_EQ(drawn.size(), expected.size());
    for (const auto& [prize, share] : expected)
        EXPECT_NEAR(drawn[prize], share, 1.2) << EnumName(prize.first) << ' ' << prize.second;
}

}

TEST_F(CratesTest, HoldWhatTheirTablesSay)
{
    using enum PriceOptions;
    Free_coins_Probability = 10, Free_bp_Probability = 20, Free_keys_Probability = 70;
    ExpectShares({{{COINS, 100}, 5},
                  {{COINS, 200}, 5},
                  {{BLUEPRINTS, 2}, 10},
                  {{BLUEPRINTS, 3}, 10},
                  {{KEYS, 1}, 35},
                  {{KEYS, 2}, 35}},
                 [] { return crates::Draw(Crate::Free); });
    Vip_coins_Probability = 20, Vip_bp_Probability = 65, Vip_keys_Probability = 12, Vip_car_Probability = 3;
    ExpectShares({{{COINS, 500}, 14.4},
                  {{COINS, 1000}, 6.2},
                  {{BLUEPRINTS, 4}, 46.9},
                  {{BLUEPRINTS, 8}, 20.1},
                  {{KEYS, 3}, 9.9},
                  {{KEYS, 6}, 2.5}},
                 [] { return crates::Draw(Crate::VIP); });
    ExpectShares({{{COINS, 500}, 28},
                  {{COINS, 1000}, 12},
                  {{BLUEPRINTS, 4}, 28},
                  {{BLUEPRINTS, 8}, 12},
                  {{KEYS, 3}, 16},
                  {{KEYS, 6}, 4}},
                 &crates::DrawInsteadOfCar);
    int cars = 0;
    for (int i = 0; i < 10000; ++i) cars += crates::HasCar();
    EXPECT_NEAR(cars, 300, 60);
}

TEST_F(CratesTest, ARangeWithoutWeightIsNeverDrawnUnlessNoneHasAny)
{
    for (int i = 0; i < 1000; ++i) EXPECT_EQ(RandomRange::Range({{1, 1, 0}, {2, 4, 1}, {9, 9, 0}}) / 5, 0);
    EXPECT_EQ(RandomRange::Range({{1, 1, 0}, {2, 2, 0}}), 2);
    EXPECT_THROW(RandomRange::Range({}), std::invalid_argument);
}
