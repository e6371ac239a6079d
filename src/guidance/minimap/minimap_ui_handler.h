// What the player does with the minimap: open it over the whole screen, choose where to go, and be led there.
#pragma once

#include "engine/storage/stored.h"
#include "guidance/minimap/minimap_overlay.h"

#include <string>

namespace MiniMapVariables
{
inline bool CanSetmarker = true; // the player may choose a destination
inline bool isFullScreen = false;
inline bool isMarkerPresent = false;          // the player is led to one
inline bool isIconPressed = false;            // it is a place with an icon
inline bool MissionNavigationStarted = false; // free drive leads to a passenger's spot
inline std::string Destination;               // "road", or the place's name; empty: none
inline constexpr const char* PassengerString = "Passenger_";
}

// The tutorial is over once this is stored, whatever its value.
inline Stored<int> minimap_onBoarding{"minimap_onBoarding", 0};

class MinimapUIHandler : public Newest<MinimapUIHandler>
{
    COMPONENT(MinimapUIHandler)

public:
    Ref<MinimapOverlay> miniMap;
    Ref<engine::Group> minimapCanvasGroup;
    Ref<Object> placeMarker;                                     // invites to choose a destination
    Ref<Object> closeButton, tapButton;                          // of the large map, and over the small one
    Ref<Object> buttonsObject, startdriveButton, youAreHereText; // of the large map
    Ref<Object> passengerLegend;                                 // goes while one rides along, and none waits
    Ref<Object> passengerPoint; // the template of a waiting passenger's mark, for free drive

    static inline Event<> appeared, markerPlaced, closed; // the tutorial goes along
    static inline Event<> opening, invited, roadTapped, placeChosen;
    static inline Event<const std::string&> closing; // by this button

    void ShowMap(float time); // after so many seconds
    Routine ShowMapwithDelay(float time);
    void HideMap();

    void FullScreenMap();
    void CloseFullScreenMap() { CloseFullScreen("close"); }
    void CloseFullScreen(const std::string& buttonName);

    void SetMarker(bool triggerEvent = false); // the player may choose, unless a passenger waits to arrive
    void ChooseRoad(Vector3 position);         // after a tap there
    void ChooseDestination(MinimapIcon& place);
    void PlceMarker(Vector3 pos); // no second one, and no search for a way
    void RemoveMarker();
    void DestroyMarker();
    void StartNavigation(Object* endPoint = nullptr); // none: to the marker

private:
    void OnCreate() override;
    void OnStart() override;
    Routine HideWords();
    void SetButtonStatus();
    void ShowPlayer(bool pulses) const;
    void NameDrive(const char* key) const;
};
