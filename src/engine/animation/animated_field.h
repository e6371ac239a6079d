// An animated property in a tree of objects, by its path: "Arm/rotation", "Panel/Group.opacity", "Star/active".
//
// Numbers, vectors, colours and switches can be animated, and the place of an object.
#pragma once

#include "engine/core/field_types.h"
#include "engine/core/object.h"

#include <functional>
#include <string>

namespace engine
{

class AnimatedField
{
public:
    // Throws std::invalid_argument, which says what the path lacks.
    AnimatedField(Object& root, const std::string& path);

    // A type with fewer than four numbers uses the first ones.
    Vector4 Get() const;
    void Set(Vector4 value) const;
    Vector4 Parse(FieldReader& reader, const Json& json) const;
    // For a glide from wherever it stands: angles take the short way.
    Vector4 Between(Vector4 from, Vector4 to, float share) const;
    bool IsSwitch() const { return isSwitch; }

private:
    template <class T>
    void Take(std::function<T()> get, std::function<void(T)> set);
    template <class... T>
    bool TakeOneOf(const FieldType* type, void* address);
    void TakePlace(Object& object, std::string_view name);
    void TakeField(Component& component, std::string_view name);

    Ref<Tracked> target;
    std::function<Vector4()> get;
    std::function<void(Vector4)> set;
    Vector4 (*parse)(FieldReader& reader, const Json& json) = nullptr;
    bool isSwitch = false, isAngles = false;
};

}
