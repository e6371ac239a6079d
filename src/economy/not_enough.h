// The player wants what is too expensive: a dialog names the currency that is missing, and leads to its tab of the store.
//
//     if (!CanSpend(price)) return ShowNotEnoughCurrencyPopUp(price.currency, {.type = "car", .itemName = car->CarName});
#pragma once

#include "services/firebase_events_manager.h"

// `wish` says for statistics what that was; currency and action are filled in.
void ShowNotEnoughCurrencyPopUp(PriceOptions currency, KRVFirebaseEventsManager::NotEnough wish);
