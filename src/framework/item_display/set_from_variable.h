// Place or colour their object as a variable of a game item says. `Tag` names the variable; without it nothing
// changes.
#pragma once

#include "framework/items/game_item_context.h"

#include <string>

namespace framework
{

class PlaceFromGameItemVariable : public GameItemContextBaseRunnable
{
    COMPONENT(PlaceFromGameItemVariable)

public:
    std::string Tag; // of a Vector3

private:
    virtual void Place(Vector3 value) = 0;
    void RunMethod(bool isStart) final;
    // The object may have moved on since.
    void LanguageChanged() final {}
};

class SetPositionFromGameItemVariable : public PlaceFromGameItemVariable
{
    COMPONENT(SetPositionFromGameItemVariable)

public:
    enum class PositionModeType { Global, Local };
    PositionModeType PositionMode = PositionModeType::Global;

private:
    void Place(Vector3 position) override;
};

class SetRotationFromGameItemVariable : public PlaceFromGameItemVariable
{
    COMPONENT(SetRotationFromGameItemVariable)

public:
    enum class RotationModeType { Global, Local };
    RotationModeType RotationMode = RotationModeType::Global;

private:
    void Place(Vector3 angles) override;
};

class SetScaleFromGameItemVariable : public PlaceFromGameItemVariable
{
    COMPONENT(SetScaleFromGameItemVariable)

private:
    void Place(Vector3 scale) override { Owner().SetLocalScale(scale); }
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
