#include "framework/items/variables.h"

#include "engine/core/field_types.h"
#include "engine/storage/stored.h"

namespace framework
{

#define VARIABLE_FIELDS(T) SCENE_FIELDS(T, Tag, Name, Category, DefaultValue, PersistChanges)
VARIABLE_FIELDS(BoolVariable)
VARIABLE_FIELDS(IntVariable)
VARIABLE_FIELDS(FloatVariable)
VARIABLE_FIELDS(StringVariable)
VARIABLE_FIELDS(Vector2Variable)
VARIABLE_FIELDS(Vector3Variable)
VARIABLE_FIELDS(ColorVariable)
#undef VARIABLE_FIELDS

SCENE_FIELDS(Variables, BoolVariables, IntVariables, FloatVariables, StringVariables, Vector2Variables,
             Vector3Variables, ColorVariables)

namespace
{
template <class Set, class F>
void ForEach(Set& set, F visit)
{
    auto visitAll = [&](auto&... lists) { (std::ranges::for_each(lists, visit), ...); };
    visitAll(set.BoolVariables, set.FloatVariables, set.IntVariables, set.StringVariables, set.Vector2Variables,
             set.Vector3Variables, set.ColorVariables);
}
}

void Variables::Load(std::string_view prefix)
{
    ForEach(*this, [&](auto& v) {
        v.Value = v.PersistChanges ? LoadStored(std::string(prefix) + v.Tag, v.DefaultValue) : v.DefaultValue;
    });
}

void Variables::UpdatePreferences(std::string_view prefix) const
{
    ForEach(*this, [&](const auto& v) {
        if (v.PersistChanges) SaveStored(std::string(prefix) + v.Tag, v.Value);
    });
}

}
