/*
 * Sends an analytics event set up in the scene, on a click, a toggle change or at the start.
 * FireAnEvent checks the conditions, adds chapter and level, then the scene's own parameters; the
 * garage variant first stores where the garage was opened from.
 */
#include "services/fire_analytics_event.h"

#include "core/open_screens.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "services/firebase_events_manager.h"

SCENE_FIELDS(EventParameters, parameter, value)
SCENE_FIELDS(FireMultipleAnalyticsEvent, EventLabel, Parameters, FireOnStart)
SCENE_OPERATIONS(FireMultipleAnalyticsEvent, FireAnEvent)
SCENE_FIELDS(FireGarageOpenEvent, Source)

void FireMultipleAnalyticsEvent::OnStart()
{
    // FireAnEvent is virtual, so the garage variant's override runs from here too.
    if (auto* button = Get<Button>()) button->clicked.Add(this, &FireMultipleAnalyticsEvent::FireAnEvent);
    if (auto* toggle = Get<Toggle>()) toggle->changed.Add(this, &FireMultipleAnalyticsEvent::FireAnEvent);
    if (FireOnStart) FireAnEvent();
}

void FireMultipleAnalyticsEvent::FireAnEvent()
{
    const auto* toggle = Get<Toggle>();
    if (Parameters.empty() || (toggle && !toggle->IsOn())) return;
    // Changes the field itself: a label such as "home_screen_button" stays "tap_screen_button" for
    // later events.
    if (EventLabel.find("screen_button") != std::string::npos) EventLabel = "tap_screen_button";
    AnalyticsEvent event(EventLabel);
    event.With("content_name", KRVGameConstants::ChapterPlayed())
        .With("level", KRVGameConstants::LastPlayedLevelNo.Get());
    const auto mission = KRVFirebaseEventsManager::CurrentMission();
    // The mission's type is told only during free driving with the level screen open.
    if (mission && OpenScreens::Has(GameScreen::Level) && drive::IsFree())
        event.With("type_mission", text::ToLower(mission->type));
    for (const auto& [parameter, value] : Parameters) event.With(parameter, value);
    event.Send();
}

void FireGarageOpenEvent::FireAnEvent()
{
    // Stored even when the base class then sends nothing.
    KRVGameConstants::garageSource = Source;
    FireMultipleAnalyticsEvent::FireAnEvent();
}
