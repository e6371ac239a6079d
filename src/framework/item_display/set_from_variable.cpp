#include "framework/item_display/set_from_variable.h"

#include "framework/display/gradient_background.h"

namespace framework
{

SCENE_FIELDS(SetPositionFromGameItemVariable, Tag, PositionMode)
SCENE_FIELDS(SetRotationFromGameItemVariable, Tag, RotationMode)
SCENE_FIELDS(SetScaleFromGameItemVariable, Tag)
SCENE_FIELDS(SetGradientBackgroundFromGameItemVariable, TagTopColor, TagBottomColor)

namespace
{
const Vector3Variable* Find(GameItem* item, std::string_view tag)
{
    return item ? item->Variables.GetVector3(tag) : nullptr;
}
}

void SetPositionFromGameItemVariable::RunMethod(bool)
{
    if (const auto* variable = Find(GameItem(), Tag))
        PositionMode == PositionModeType::Global ? Owner().SetPosition(variable->Value)
                                                 : Owner().SetLocalPosition(variable->Value);
}

void SetRotationFromGameItemVariable::RunMethod(bool)
{
    if (const auto* variable = Find(GameItem(), Tag))
        RotationMode == RotationModeType::Global ? Owner().SetAngles(variable->Value)
                                                 : Owner().SetLocalAngles(variable->Value);
}

void SetScaleFromGameItemVariable::RunMethod(bool)
{
    if (const auto* variable = Find(GameItem(), Tag)) Owner().SetLocalScale(variable->Value);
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
