// Statistics of the map: where the player wants to go, and how he learns to say so.

#include "core/state/device.h"
#include "core/state/progress.h"
#include "engine/core/text.h"
#include "guidance/minimap/minimap_destination_pointer.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "services/statistics.h"

using namespace KRVGameConstants;
using MiniMapVariables::Destination;

namespace
{

AnalyticsEvent MapTap()
{
    AnalyticsEvent event("display_minimap");
    event.With("content_name", ChapterPlayed()).With("action", "tap");
    return event;
}

bool IsNewcomer() { return !minimap_onBoarding.IsSet(); }

LISTENS(MinimapUIHandler::opening, [] {
    if (IsNewcomer()) AnalyticsEvent("tap_ftue_minimap").With("button_name", "minimap").Send();
    MapTap().With("button_name", "minimap").Send();
})

LISTENS(MinimapUIHandler::closing, [](const std::string& button) {
    if (IsNewcomer())
        AnalyticsEvent("tap_ftue_minimap").With("button_name", button).WithAny("destination", Destination).Send();
    MapTap().WithAny("destination", Destination).With("button_name", button).Send();
})

LISTENS(MinimapUIHandler::invited, [] { MapTap().With("button_name", "mark_destination").Send(); })
LISTENS(MinimapUIHandler::roadTapped, [] {
    if (IsNewcomer()) AnalyticsEvent("tap_ftue_minimap_pointer").With("button_name", "location").Send();
})
LISTENS(MinimapUIHandler::placeChosen, [] {
    AnalyticsEvent("display_minimap").With("button_name", "position").With("destination", Destination).Send();
})

LISTENS(MinimapDestinationPointer::arrived, [] {
    AnalyticsEvent("display_ingame_notification_popup")
        .With("content_name", ChapterPlayed())
        .With("content_type", text::ToLower(EnumName(gameMode.Get())))
        .With("action", "shown")
        .With("destination", Destination)
        .With("popup_name", "destination_reached")
        .Send();
})

}
