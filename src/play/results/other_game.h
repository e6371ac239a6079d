// The picture on a result screen that leads to another game. It was fetched with the values from outside.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/image.h"

#include <memory>

class OtherGame
{
public:
    bool Show(Image& on); // the next one in turn; false where there is none
    void Open() const;    // a tap on it
    void Close() const;   // the player has seen it, and gets no page of adverts now

    static inline Event<const OtherGame&> shown, tapped, closed; // of whichever screen

    const std::string& Campaign() const { return campaign; }
    bool LeadsToGarage() const { return campaign.find("GARAGE_LINK") != std::string::npos; }
    const std::string& Link() const { return link; }

private:
    std::unique_ptr<Sprite> picture;
    std::string link, campaign;
};
