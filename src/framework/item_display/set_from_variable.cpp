#include "framework/item_display/set_from_variable.h"

#include "framework/display/gradient_background.h"

namespace framework
{

SCENE_FIELDS(SetScaleFromGameItemVariable)
SCENE_FIELDS(PlaceFromGameItemVariable, Tag)
SCENE_FIELDS(SetPositionFromGameItemVariable, PositionMode)
SCENE_FIELDS(SetRotationFromGameItemVariable, RotationMode)
SCENE_FIELDS(SetGradientBackgroundFromGameItemVariable, TagTopColor, TagBottomColor)

void PlaceFromGameItemVariable::RunMethod(bool)
{
    framework::GameItem* item = GameItem();
    if (const auto* variable = item ? item->Variables.GetVector3(Tag) : nullptr) Place(variable->Value);
}

void SetPositionFromGameItemVariable::Place(Vector3 position)
{
    PositionMode == PositionModeType::Global ? Owner().SetPosition(position) : Owner().SetLocalPosition(position);
}

void SetRotationFromGameItemVariable::Place(Vector3 angles)
{
    RotationMode == RotationModeType::Global ? Owner().SetAngles(angles) : Owner().SetLocalAngles(angles);
}

void SetGradientBackgroundFromGameItemVariable::RunMethod(bool)
{
    framework::GameItem* item = GameItem();
    auto* background = Get<GradientBackground>();
    if (!item || !background) return;
    if (const ColorVariable* top = item->Variables.GetColor(TagTopColor)) background->TopColor = top->Value;
    if (const ColorVariable* bottom = item->Variables.GetColor(TagBottomColor)) background->BottomColor = bottom->Value;
}

}
