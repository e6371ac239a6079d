// The player wants what he can't pay: a dialog names the currency that is missing, and leads to its tab of the store.
//
//     if (!CanSpend(price)) return ShowNotEnoughCurrencyPopUp(price.currency, {.type = "car", .itemName = car->CarName});
#pragma once

#include "services/firebase_events_manager.h"

// `wish` says for statistics what he wanted; currency and action are filled in.
void ShowNotEnoughCurrencyPopUp(PriceOptions currency, KRVFirebaseEventsManager::NotEnough wish);
