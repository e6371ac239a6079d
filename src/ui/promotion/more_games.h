// The tab of the main menu that leads to other games: six pictures, which were fetched earlier.
#pragma once

#include "engine/ui/image.h"
#include "framework/buttons/on_button_click.h"

class MoreGamesManager : public Component
{
    COMPONENT(MoreGamesManager)

public:
    std::vector<Ref<Image>> pictures; // in the order of the slots
    // For slots that came without them, in the same order.
    std::vector<std::string> default_URLS, default_campaigns;

    void promoClick(int slot); // from 1

private:
    void OnStart() override;

    std::vector<std::unique_ptr<Sprite>> sprites;
};

// On the tab: it shows once all six pictures are there.
class MoreGamesTab : public Component
{
    COMPONENT(MoreGamesTab)

private:
    void OnStart() override;
};
