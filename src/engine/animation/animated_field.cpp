#include "engine/animation/animated_field.h"

#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace engine
{

namespace
{

template <class T>
Vector4 ToNumbers(const T& value)
{
    Vector4 numbers(0);
    if constexpr (std::is_arithmetic_v<T>)
        numbers.x = static_cast<float>(value);
    else
        std::copy_n(reinterpret_cast<const float*>(&value), sizeof value / sizeof(float), &numbers.x);
    return numbers;
}

template <class T>
T FromNumbers(Vector4 numbers)
{
    if constexpr (std::is_same_v<T, bool>)
        return numbers.x >= 0.5f;
    else if constexpr (std::is_integral_v<T>)
        return static_cast<T>(std::lround(numbers.x));
    else if constexpr (std::is_arithmetic_v<T>)
        return numbers.x;
    else
    {
        T value;
        std::copy_n(&numbers.x, sizeof value / sizeof(float), reinterpret_cast<float*>(&value));
        return value;
    }
}

// What a field holds.
template <class T>
T ValueIn(const T*);
template <class T, class Owner>
T ValueIn(const ToldField<T, Owner>*);

}

AnimatedField::AnimatedField(Object& root, const std::string& path)
{
    const size_t slash = path.rfind('/');
    Object* object = slash == std::string::npos ? &root : root.Find(path.substr(0, slash));
    if (!object) throw std::invalid_argument("there is no such object");
    const std::string last = path.substr(slash == std::string::npos ? 0 : slash + 1);
    const size_t dot = last.find('.');
    if (dot == std::string::npos)
    {
        TakePlace(*object, last);
        return;
    }
    const ClassInfo* info = classes::Find(std::string_view(last).substr(0, dot));
    auto fits = [&](const auto& component) { return info && component->Class().DerivesFrom(*info); };
    auto component = std::ranges::find_if(object->Components(), fits);
    if (component == object->Components().end()) throw std::invalid_argument("there is no such component");
    TakeField(**component, std::string_view(last).substr(dot + 1));
}

template <class T>
void AnimatedField::Take(std::function<T()> read, std::function<void(T)> write)
{
    get = [read] { return ToNumbers(read()); };
    set = [write](Vector4 value) { write(FromNumbers<T>(value)); };
    parse = [](FieldReader& reader, const Json& json) {
        T value{};
        reader.Read(json, value);
        return ToNumbers(value);
    };
    isSwitch = std::is_same_v<T, bool>;
}

// False where the field has none of these types.
template <class... T>
bool AnimatedField::TakeOneOf(const FieldType* type, void* address)
{
    auto take = [&]<class One>(One* field) {
        if (type != &FieldTypeOf<One>()) return false;
        using Value = decltype(ValueIn(field));
        Take<Value>([field]() -> Value { return *field; }, [field](Value value) { *field = value; });
        return true;
    };
    return (take(static_cast<T*>(address)) || ...);
}

void AnimatedField::TakePlace(Object& object, std::string_view name)
{
    target = &object;
    Object* o = &object;
    if (name == "position")
        Take<Vector3>([o] { return o->LocalPosition(); }, [o](Vector3 v) { o->SetLocalPosition(v); });
    else if (name == "rotation")
        Take<Vector3>([o] { return o->LocalAngles(); }, [o](Vector3 v) { o->SetLocalAngles(v); });
    else if (name == "scale")
        Take<Vector3>([o] { return o->LocalScale(); }, [o](Vector3 v) { o->SetLocalScale(v); });
    else if (name == "active")
        Take<bool>([o] { return o->IsSwitchedOn(); }, [o](bool v) { o->SetActive(v); });
    else
        throw std::invalid_argument("an object has only position, rotation, scale and active");
    isAngles = name == "rotation";
    if (name == "scale") // one number for all axes, as in a scene
        parse = [](FieldReader& reader, const Json& json) {
            Vector3 scale(json.is_number() ? json.get<float>() : 1);
            if (!json.is_number()) reader.Read(json, scale);
            return Vector4(scale, 0);
        };
}

void AnimatedField::TakeField(Component& component, std::string_view name)
{
    target = &component;
    if (name == "enabled")
        return Take<bool>([c = &component] { return c->IsEnabled(); }, [c = &component](bool v) { c->SetEnabled(v); });
    for (const ClassInfo* info = &component.Class(); info; info = info->Base())
        for (const Field& field : info->fields ? *info->fields : FieldList())
        {
            if (field.name != name) continue;
            if (TakeOneOf<float, int, bool, Vector2, Vector3, Vector4, Color, Collider::Field<float>,
                          Collider::Field<Vector3>, Collider::Field<bool>, MeshRenderer::Field<int>,
                          MeshRenderer::Field<bool>>(field.type, field.address(info->cast(&component))))
                return;
            throw std::invalid_argument("a field of this type can't be animated");
        }
    throw std::invalid_argument("the component has no such field");
}

Vector4 AnimatedField::Get() const { return target ? get() : Vector4(0); }

void AnimatedField::Set(Vector4 value) const
{
    if (target) set(value);
}

Vector4 AnimatedField::Parse(FieldReader& reader, const Json& json) const { return parse(reader, json); }

Vector4 AnimatedField::Between(Vector4 from, Vector4 to, float share) const
{
    if (!isAngles) return from + (to - from) * share;
    for (int i = 0; i < 3; ++i) from[i] = LerpAngle(from[i], to[i], share);
    return from;
}

}
