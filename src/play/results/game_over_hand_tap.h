// A hand that points at something new: shown once for each installation.
#pragma once

#include "engine/core/component.h"

class GameOverHandTap : public Component
{
    COMPONENT(GameOverHandTap)

public:
    std::string marker = "custTuthand"; // under which it is remembered

private:
    void OnStart() override;
};
