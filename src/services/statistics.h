// Where statistics are written: each room has a file for them, named ..._statistics.cpp, which listens to what the room
// raises. The room itself needn't know of them.
//
//     LISTENS(carBought, [](const CarSale& sale) { AnalyticsEvent("car_unlock").With("car_name", sale.car.CarName).Send(); })
//
// They hear of it before all that is added to the event later, and for as long as the program runs.
#pragma once

#include "engine/core/class_info.h"
#include "engine/core/event.h"
#include "services/firebase_events_manager.h"

#define LISTENS(event, ...)                                                                                            \
    [[maybe_unused]] static const engine::HandlerId ENGINE_JOIN(listens, __COUNTER__) = (event).Add(__VA_ARGS__);
