// An advert of the game's own on the screen. Meanwhile the game stands still, as behind any advert.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

#include <string>
#include <vector>

namespace platform
{

class HouseAd;

struct HouseAdvert
{
    Ref<Sprite> picture;
    std::string title, text; // keys, for whatever translates the labels
};

class HouseAdScreen : public Component
{
    COMPONENT(HouseAdScreen)

public:
    std::vector<HouseAdvert> adverts; // shown in turn
    float videoLength = 8;            // seconds to the reward; closing it before brings none
    float pageLength = 3;             // seconds until an interstitial can be closed

    Ref<Image> picture;
    Ref<Text> title, text;
    Ref<Image> clock; // fills up until the time is over
    Ref<Text> remaining;
    Ref<Object> closeButton, seenButton; // at once, and once it has been seen to its end
    Ref<Object> promise;                 // that the reward comes then

    void Show(HouseAd& shown); // before it wakes
    void Close();

private:
    void OnStart() override;
    void OnFrame() override;
    void OnQuit() override; // what has been seen counts

    HouseAd* ad = nullptr; // services outlive every screen
    float length = 0, seen = 0;
};

}
