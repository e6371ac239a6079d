#include "older/services/fire_one_event.h"

#include "engine/core/field_types.h"
#include "engine/ui/button.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(FireAnalyticsEvent, EventLabel, EventParameter, EventValue, FireOnStart, FireOnEnable)
SCENE_OPERATIONS(FireAnalyticsEvent, FireAnEvent)

void FireAnalyticsEvent::OnCreate()
{
    if (auto* button = Get<Button>()) button->clicked.Add(this, &FireAnalyticsEvent::FireAnEvent);
    if (FireOnStart) FireAnEvent();
}

void FireAnalyticsEvent::OnEnable()
{
    if (FireOnEnable) FireAnEvent();
}

void FireAnalyticsEvent::FireAnEvent()
{
    KRVFirebaseHelper::LogFireBaseEvent(EventLabel, EventParameter, EventValue, true);
}
