#include "ui/freedrive/mission_intro_screen.h"

#include "core/state/room_settings.h"
#include "core/state/run.h"
#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "framework/game/game_manager.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/rides/free_drive_game_manager.h"
#include "guidance/dynamic_arrow_manager.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "vehicle/drive/driving_hud.h"

SCENE_FIELDS(Fares, shortWay, middleWay)
SCENE_FIELDS(MissionIntroScreen, ThisPanal, passenger, Info, distanceText, MaximumFareValue, AcceptBtn, fares,
             DebugStartingPointText, changeText, changeTextCheatButton)
SCENE_NEEDS(MissionIntroScreen, ThisPanal, passenger, Info, distanceText, MaximumFareValue, AcceptBtn)
SCENE_OPERATIONS(MissionIntroScreen, Accept, Reject, ChangeMissionTextCheat)

namespace
{

Stored<int> NextSentence{"missions_desc", 1};
constexpr int Sentences = 18;

std::string Loud(const std::string& text) { return text::ToUpper(text, GlobalLocalisation::LanguageCode()); }

}

bool MissionIntroScreen::HasEverAsked() { return NextSentence.IsSet(); }

void MissionIntroScreen::OnStart()
{
    if (DebugStartingPointText) DebugStartingPointText->Owner().SetActive(app::IsDevelopmentEditor());
    if (changeTextCheatButton) changeTextCheatButton->SetActive(app::IsDevelopmentEditor());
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

// They take turns, in the next game too.
void MissionIntroScreen::TakeSentence()
{
    sentence = NextSentence;
    NextSentence = sentence % Sentences + 1;
    if (changeText) changeText->SetText(fmt::format("Text : {}", sentence));
    Ask();
}

void MissionIntroScreen::ChangeMissionTextCheat() { TakeSentence(); }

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
    goal = MissionPointMapping::GetPointLocalisationRef(ride.TargetPoint.PointName, ride.TargetPoint.PointIndex);
    TakeSentence();
    if (DebugStartingPointText)
        DebugStartingPointText->SetText(GlobalLocalisation::GetTextOrKey(
            MissionPointMapping::GetPointMappingName(ride.ParkedPoint.PointName, ride.ParkedPoint.PointIndex)));
    for (const auto& text : {distanceText, MaximumFareValue}) text->SetText("...");
    AcceptBtn->SetInteractable(false);
    ThisPanal->SetActive(true);
    rides->StartNavigation();
    rides->ResetCarPoint();
}

int Fares::For(float miles) const
{
    const auto between = [=](float shortest, float longest, float least, float most) {
        return static_cast<int>(std::round(Lerp(least, most, (miles - shortest) / (longest - shortest))));
    };
    if (miles <= shortWay) return between(shortWay / 2, shortWay, 185, 200);
    if (miles <= middleWay) return between(shortWay, middleWay, 225, 250);
    return between(middleWay, middleWay * 2, 275, 299);
}

void MissionIntroScreen::UpdateDistanceText()
{
    if (!ThisPanal->IsActive() || std::exchange(introEventTriggered, true)) return;
    const float miles = DynamicArrowController::PathDistance;
    MissionVariables::SetActualFareAmount(fares.For(miles));
    constexpr float Kilometres = 1.609f;                              // a mile
    distanceText->SetText(fmt::format("{:.1f}", miles * Kilometres)); // as the speedometer counts
    MaximumFareValue->SetText(MissionVariables::ActualFareAmount);
    AcceptBtn->SetInteractable(true);
    offered();
}

void MissionIntroScreen::Hide()
{
    ThisPanal->SetActive(false);
    DynamicArrowManager::Stop();
}

void MissionIntroScreen::Accept()
{
    answered(true);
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
    answered(false);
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
