// Components that lead to another scene, or out of the game, on a tap or a key, while no dialog is open.
#pragma once

#include "framework/dialogs/on_mouse_click_or_tap.h"

#include <string>
#include <vector>

namespace framework
{

class OnMouseClickOrTapLoadScene : public OnMouseClickOrTap
{
    COMPONENT(OnMouseClickOrTapLoadScene)

public:
    std::string SceneName;

private:
    void RunMethod() override;
};

class OnButtonLoadScene : public Component
{
    COMPONENT(OnButtonLoadScene)

public:
    std::vector<std::string> ButtonNames; // keys: "Space", "Return"
    std::string SceneName;

private:
    void OnFrame() override;
};

// On the back key.
class OnEscapeLoadScene : public Component
{
    COMPONENT(OnEscapeLoadScene)

public:
    std::string SceneName;

private:
    void OnFrame() override;
};

class OnEscapeQuit : public Component
{
    COMPONENT(OnEscapeQuit)
    void OnFrame() override;
};

// The same under the names that old scenes use.
class OnMouseClickOrTapLoadLevel : public OnMouseClickOrTapLoadScene
{
    COMPONENT(OnMouseClickOrTapLoadLevel)
    void OnCreate() override;
};
class OnEscapeLoadLevel : public OnEscapeLoadScene
{
    COMPONENT(OnEscapeLoadLevel)
    void OnCreate() override;
};

}
