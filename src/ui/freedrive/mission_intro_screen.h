// Somebody asks for a ride: who, where to, how far, and what he pays at most. The fare is known once the way is.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "freedrive/places/mission_point.h"

#include <functional>

// What a passenger pays at most for his way. Within each of the three kinds, a longer one pays more.
struct Fares
{
    float shortWay = 0.5f, middleWay = 1.2f; // miles, at most

    int For(float miles) const;
};

class MissionIntroScreen : public Component
{
    COMPONENT(MissionIntroScreen)

public:
    Ref<Object> ThisPanal;
    Ref<Image> passenger;
    Ref<Text> Info, distanceText, MaximumFareValue;
    Ref<Button> AcceptBtn;
    Fares fares;
    // For developers: where the car stands, and a button that leafs through what people say.
    Ref<Text> DebugStartingPointText, changeText;
    Ref<Object> changeTextCheatButton;

    void Show(const ParkingSpotEnterData& ride, std::function<void(bool)> introAction);
    void Accept();
    void Reject();
    void ChangeMissionTextCheat();

    static inline Event<> offered; // with its fare
    static inline Event<bool> answered;
    static bool HasEverAsked(); // a passenger, on any free drive

private:
    void OnStart() override;
    void Hide();
    void UpdateDistanceText();
    void Ask();
    void TakeSentence();
    void LanguageChanged();

    int sentence = 1; // of those that ask for a ride
    std::string goal; // the key of its name
    std::function<void(bool)> IntroAction;
    bool introEventTriggered = false; // the fare is known
};
