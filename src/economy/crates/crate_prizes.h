// What is in a crate. How often each currency comes is set from afar; each has a usual and a lucky amount.
#pragma once

#include "economy/currency.h"

enum class Crate { Free, VIP };

namespace crates
{

inline constexpr int StarsForVip = 10;
bool IsVipThere(); // for stars, or for videos

Amount Draw(Crate crate);
bool HasCar();             // one VIP crate in so many holds a car
Amount DrawInsteadOfCar(); // once all cars of the crates are won

}
