// What buttons of any screen can do.
#pragma once

#include "engine/core/event.h"
#include "framework/buttons/on_button_click.h"

#include <string>

namespace framework
{

class OnButtonClickExit : public OnButtonClick
{
    COMPONENT(OnButtonClickExit)

    void OnClick() override;
};

class OnButtonClickLoadUrl : public OnButtonClick
{
    COMPONENT(OnButtonClickLoadUrl)

public:
    std::string AndroidUrl;         // the page that opens
    std::string DesktopUrl, IOsUrl; // for the builds of other platforms

private:
    void OnClick() override;
};

class OnButtonClickLoadScene : public OnButtonClick
{
    COMPONENT(OnButtonClickLoadScene)

public:
    std::string SceneName;

    // Raised with the name before the scene is loaded, for what the game has to finish first.
    static inline Event<std::string> Leaving;

private:
    void OnClick() override;
};

}
