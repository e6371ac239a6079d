// The player wants what is too expensive: a dialog says how much is missing, and leads to that currency's tab of the store.
//
//     if (!CanSpend(price)) return ShowNotEnoughCurrencyPopUp(price, {.type = "car", .itemName = car->CarName});
#pragma once

#include "economy/currency.h"
#include "services/firebase_events_manager.h"

// `wish` says for statistics what that was; currency and action are filled in.
void ShowNotEnoughCurrencyPopUp(const Amount& price, KRVFirebaseEventsManager::NotEnough wish);
