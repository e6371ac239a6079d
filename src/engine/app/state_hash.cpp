#include "engine/app/state_hash.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/physics/rigid_body.h"
#include "engine/storage/preference_file.h"

namespace engine
{

namespace
{
class Hasher
{
public:
    uint64_t value = 14695981039346656037u;

    void Add(std::string_view bytes) // FNV-1a
    {
        for (char byte : bytes) value = (value ^ static_cast<uint8_t>(byte)) * 1099511628211u;
    }
    template <class T>
    void AddBytes(const T& bytes)
    {
        Add({reinterpret_cast<const char*>(&bytes), sizeof(T)});
    }

    // References, lists and events are left out: what they lead to counts by itself.
    template <class... T>
    void AddField(const FieldType* type, const void* field)
    {
        ((type == &FieldTypeOf<T>() ? AddBytes(*static_cast<const T*>(field)) : void()), ...);
        if (type == &FieldTypeOf<std::string>()) Add(*static_cast<const std::string*>(field));
    }

    void AddObject(const Object& object)
    {
        if (!object.IsActive()) return;
        Add(object.name);
        AddBytes(object.LocalPosition());
        AddBytes(object.LocalRotation());
        AddBytes(object.LocalScale());
        for (const auto& component : object.Components()) AddComponent(*component);
        for (const Object* child : object.Children()) AddObject(*child);
    }

    void AddComponent(Component& component)
    {
        AddBytes(component.IsRunning());
        if (auto* body = CastTo<RigidBody>(&component)) AddBytes(body->Velocity()), AddBytes(body->AngularVelocity());
        for (const ClassInfo* info = &component.Class(); info; info = info->Base())
            for (const Field& field : *info->fields)
                AddField<bool, int, float, double, Vector2, Vector3, Color>(field.type,
                                                                            field.address(info->cast(&component)));
    }
};
}

uint64_t StateHash()
{
    Hasher hash;
    hash.AddBytes(time::Now());
    size_t saved = 0; // a sum, since they stand in no order
    for (const auto& [key, value] : preferences::All())
        saved += std::hash<std::string>()(key) * 31 ^ std::hash<Preference>()(value);
    hash.AddBytes(saved);
    for (const Object* root : AllRoots()) hash.AddObject(*root);
    return hash.value;
}

}
