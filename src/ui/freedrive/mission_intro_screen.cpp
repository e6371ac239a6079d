#include "ui/freedrive/mission_intro_screen.h"

#include "core/state/room_settings.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/rides/free_drive_game_manager.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "services/firebase_helper.h"
#include "vehicle/drive/driving_hud.h"

SCENE_FIELDS(MissionIntroScreen, ThisPanal, passenger, Info, distanceText, MaximumFareValue, AcceptBtn)
SCENE_NEEDS(MissionIntroScreen, ThisPanal, passenger, Info, distanceText, MaximumFareValue, AcceptBtn)
SCENE_OPERATIONS(MissionIntroScreen, Accept, Reject)

namespace
{

Stored<int> NextSentence{"missions_desc", 1};
constexpr int Sentences = 18;

std::string Loud(const std::string& text) { return text::ToUpper(text, GlobalLocalisation::LanguageCode()); }

}

void MissionIntroScreen::OnStart()
{
    DynamicArrowController::PathFound.Add(this, &MissionIntroScreen::UpdateDistanceText);
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &MissionIntroScreen::LanguageChanged);
}

void MissionIntroScreen::Ask()
{
    const std::string name = GlobalLocalisation::GetTextOrKey(goal);
    Info->SetText(
        text::Replace(Loud(GlobalLocalisation::GetTextOrKey(fmt::format("RegularMissions.IntroText.{}", sentence))),
                      "{}", "<color=yellow>" + Loud(name) + "</color>"));
}

void MissionIntroScreen::LanguageChanged()
{
    if (ThisPanal->IsActive()) Ask();
}

void MissionIntroScreen::Show(const ParkingSpotEnterData& ride, std::function<void(bool)> introAction)
{
    IntroAction = std::move(introAction);
    introEventTriggered = false;
    OpenWorldVariables::isMissionActive = true;
    if (const auto map = MinimapUIHandler::Instance())
    {
        map->HideMap();
        map->placeMarker->SetActive(false);
        constexpr float Bay = 5; // metres from its middle
        const auto& pointer = map->miniMap->pointer;
        const Object* here = ride.ParkedPoint.ThisPoint;
        if (pointer && glm::distance(pointer->Owner().Position(), here->Position()) < Bay) map->RemoveMarker();
    }
    const auto rides = FreeDriveGameManager::Instance();
    passenger->sprite = rides->FreeDriveCharacterManager->GetCharacterSprite();
    sentence = NextSentence; // they take turns, in the next game too
    NextSentence = sentence % Sentences + 1;
    goal = MissionPointMapping::GetPointLocalisationRef(ride.TargetPoint.PointName, ride.TargetPoint.PointIndex);
    Ask();
    for (const auto& text : {distanceText, MaximumFareValue}) text->SetText("...");
    AcceptBtn->SetInteractable(false);
    ThisPanal->SetActive(true);
    rides->StartNavigation();
    rides->ResetCarPoint();
}

std::pair<int, int> MissionIntroScreen::FaresFor(float miles)
{
    if (miles <= 0.5f) return {185, 200};
    return miles <= 1.2f ? std::pair(225, 250) : std::pair(275, 299);
}

void MissionIntroScreen::UpdateDistanceText()
{
    if (!ThisPanal->IsActive() || std::exchange(introEventTriggered, true)) return;
    const float miles = DynamicArrowController::PathDistance;
    const auto [least, most] = FaresFor(miles);
    MissionVariables::SetActualFareAmount(random::Int(least, most));
    constexpr float Kilometres = 1.609f;                              // a mile
    distanceText->SetText(fmt::format("{:.1f}", miles * Kilometres)); // as the speedometer counts
    MaximumFareValue->SetText(MissionVariables::ActualFareAmount);
    AcceptBtn->SetInteractable(true);
    MissionManager::RideEvent("display_mission_intro")
        .With("action", "shown")
        .With("maximum_earn_coins", MissionVariables::ActualFareAmount)
        .Send();
}

void MissionIntroScreen::Hide()
{
    ThisPanal->SetActive(false);
    DynamicArrowManager::Stop();
}

void MissionIntroScreen::Accept()
{
    const int fare = MissionVariables::ActualFareAmount;
    MissionManager::RideEvent("display_mission_intro").With("action", "accept").With("maximum_earn_coins", fare).Send();
    MissionManager::RideEvent("start_misssion").With("maximum_earn_coins", fare).Send();
    Hide();
    if (const auto hud = DrivingHud::Instance()) hud->HideOnScreenUI();
    IntroAction(true);
    const auto map = MinimapUIHandler::Instance();
    if (!map) return;
    map->ShowMap(3); // seconds: until then the passenger gets in
    map->RemoveMarker();
}

void MissionIntroScreen::Reject()
{
    MissionManager::RideEvent("display_mission_intro").With("action", "reject").Send();
    Hide();
    IntroAction(false);
    OpenWorldVariables::isMissionActive = false;
    const auto map = MinimapUIHandler::Instance();
    if (!map) return;
    map->ShowMap(0);
    map->placeMarker->SetActive(false);
    map->buttonsObject->SetActive(false);
    if (MiniMapVariables::Destination.empty()) return map->DestroyMarker();
    map->SetMarker(); // on to the goal that the player had set before
    map->StartNavigation();
}
