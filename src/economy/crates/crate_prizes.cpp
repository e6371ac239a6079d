#include "economy/crates/crate_prizes.h"

#include "core/state/economy.h"
#include "core/state/progress.h"
#include "economy/random_range.h"

using namespace KRVGameConstants;

namespace
{

struct CrateContent
{
    PriceOptions currency;
    int usual, lucky;
    float luckyShare; // percent
};
using CrateContents = std::array<CrateContent, 3>;

constexpr CrateContents FreeContents{
    {{PriceOptions::COINS, 100, 200, 50}, {PriceOptions::BLUEPRINTS, 2, 3, 50}, {PriceOptions::KEYS, 1, 2, 50}}};
constexpr CrateContents VipContents{
    {{PriceOptions::COINS, 500, 1000, 30}, {PriceOptions::BLUEPRINTS, 4, 8, 30}, {PriceOptions::KEYS, 3, 6, 20}}};

Amount DrawFrom(const CrateContents& contents, float coins, float blueprints, float keys)
{
    const CrateContent& drawn =
        contents[static_cast<size_t>(RandomRange::Range({{0, 0, coins}, {1, 1, blueprints}, {2, 2, keys}}))];
    return {drawn.currency, RandomRange::Range({{drawn.usual, drawn.usual, 100 - drawn.luckyShare},
                                                {drawn.lucky, drawn.lucky, drawn.luckyShare}})};
}

}

bool crates::IsVipThere() { return IS_VIP_REWARD_AVAILABLE() || LevelsWon >= StarsForVip; }

Amount crates::Draw(Crate crate)
{
    return crate == Crate::Free
               ? DrawFrom(FreeContents, Free_coins_Probability, Free_bp_Probability, Free_keys_Probability)
               : DrawFrom(VipContents, Vip_coins_Probability, Vip_bp_Probability, Vip_keys_Probability);
}

bool crates::HasCar()
{
    const float others = Vip_coins_Probability + Vip_bp_Probability + Vip_keys_Probability;
    return RandomRange::Range({{1, 1, Vip_car_Probability}, {0, 0, others}}) == 1;
}

Amount crates::DrawInsteadOfCar() { return DrawFrom(VipContents, 40, 40, 20); }
