// The picture on a result screen that leads to another game. It was fetched with the values from outside.
#pragma once

#include "engine/ui/image.h"

#include <memory>

class OtherGame
{
public:
    bool Show(Image& on); // the next one in turn; false where there is none
    void Open() const;    // a tap on it
    void Close() const;   // the player has seen it, and gets no page of adverts now

    const std::string& Campaign() const { return campaign; }
    const std::string& Link() const { return link; }

private:
    void Count(const char* action) const;

    std::unique_ptr<Sprite> picture;
    std::string link, campaign;
};
