// Somebody asks for a ride: who, where to, how far, and what he pays at most. The fare is drawn once the way is known.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "freedrive/places/mission_point.h"

#include <functional>

class MissionIntroScreen : public Component
{
    COMPONENT(MissionIntroScreen)

public:
    Ref<Object> ThisPanal;
    Ref<Image> passenger;
    Ref<Text> Info, distanceText, MaximumFareValue;
    Ref<Button> AcceptBtn;

    void Show(const ParkingSpotEnterData& ride, std::function<void(bool)> introAction);
    void Accept();
    void Reject();

    // The base fares of a way so long, both included.
    static std::pair<int, int> FaresFor(float miles);

private:
    void OnStart() override;
    void Hide();
    void UpdateDistanceText();
    void Ask();
    void LanguageChanged();

    int sentence = 1; // of those that ask for a ride
    std::string goal; // the key of its name
    std::function<void(bool)> IntroAction;
    bool introEventTriggered = false; // the fare is drawn
};
