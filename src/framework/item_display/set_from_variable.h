// Place or colour their object as a variable of a game item says. `Tag` names the variable; without it nothing
// changes.
#pragma once

#include "framework/items/game_item_context.h"

#include <string>

namespace framework
{

class SetPositionFromGameItemVariable : public GameItemContextBaseRunnable
{
    COMPONENT(SetPositionFromGameItemVariable)

public:
    enum class PositionModeType { Global, Local };
    std::string Tag; // of a Vector3
    PositionModeType PositionMode = PositionModeType::Global;

protected:
    void RunMethod(bool isStart) override;
};

class SetRotationFromGameItemVariable : public GameItemContextBaseRunnable
{
    COMPONENT(SetRotationFromGameItemVariable)

public:
    enum class RotationModeType { Global, Local };
    std::string Tag; // of a Vector3 with three angles
    RotationModeType RotationMode = RotationModeType::Global;

protected:
    void RunMethod(bool isStart) override;
};

class SetScaleFromGameItemVariable : public GameItemContextBaseRunnable
{
    COMPONENT(SetScaleFromGameItemVariable)

public:
    std::string Tag; // of a Vector3

protected:
    void RunMethod(bool isStart) override;
};

// For the GradientBackground beside it.
class SetGradientBackgroundFromGameItemVariable : public GameItemContextBaseRunnable
{
    COMPONENT(SetGradientBackgroundFromGameItemVariable)

public:
    std::string TagTopColor, TagBottomColor;

protected:
    void RunMethod(bool isStart) override;
};

}
