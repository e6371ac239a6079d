// How the types of fields are read from authored data. Source files that list SCENE_FIELDS include this.
//
// In JSON: a vector is [x, y, z], a rotation three angles, a colour "#rrggbb", "#rrggbbaa", [r, g, b, a] or a name (see
// palette.h), an enumeration its member's name, a reference a path ("../Line", "/HUD"; for an asset its resource path), an
// event a list of {"target": ..., "call": "Class.Operation", "with": ...}, an embedded object {"type": "Class", ...}.
#pragma once

#include "engine/core/assets.h"
#include "engine/core/enum_names.h"
#include "engine/core/event.h"
#include "engine/core/field_reader.h"
#include "engine/core/layers.h"
#include "engine/core/math.h"
#include "engine/core/object.h"

#include <array>
#include <deque>
#include <fmt/format.h>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine
{

// Copies fields with a template; references inside the copied tree follow into the copy.
class FieldCopier
{
public:
    std::unordered_map<const Tracked*, Tracked*> copies;

    template <class T>
    T* Follow(T* original) const
    {
        if (!original || copies.empty()) return original;
        auto found = copies.find(original);
        return found == copies.end() ? original : dynamic_cast<T*>(found->second);
    }
    void CopyObject(const Tracked& from, Tracked& to);
};

// An object that data embeds by class name, owned by its field.
template <class T>
class Embedded
{
public:
    Embedded() = default;
    Embedded(std::unique_ptr<T> object) : object(std::move(object)) {}
    T* Get() const { return object.get(); }
    T* operator->() const { return object.get(); }
    T& operator*() const { return *object; }
    explicit operator bool() const { return object != nullptr; }

private:
    std::unique_ptr<T> object;
};

// ------------------------------------------------------------------------------------------------------------------
// Each kind of type has Read, Copy, Name and Write here. Specialise this for a type with a notation of its own.

namespace detail
{
std::string WriteNumber(float number);
std::string WriteText(std::string_view text);
std::string WriteColor(const Color& color);
std::string WriteRecord(const void* record, const FieldList& fields);
std::string WriteList(const std::vector<std::string>& parts, char open = '[', char close = ']');
}

template <class T>
struct FieldTraits
{
    static_assert(std::is_class_v<T>, "no way to read a field of this type");
    static void Read(FieldReader& reader, T& value)
    {
        if (FieldsOf<T>().empty())
            reader.Problem("its record type lists no fields");
        else if (!detail::IsRecord(reader))
            reader.Problem("expected an object with fields");
        else
            reader.ReadRecord(reader.Value(), &value, FieldsOf<T>());
    }
    static void Copy(FieldCopier& copier, const T& from, T& to)
    {
        for (const Field& field : FieldsOf<T>())
            field.type->copy(copier, field.address(const_cast<T*>(&from)), field.address(&to));
    }
    static std::string Name() { return classes::NameOf(typeid(T)); }
    static std::string Write(const T& value) { return detail::WriteRecord(&value, FieldsOf<T>()); }
};

namespace detail
{
void ReadColor(FieldReader& reader, Color& color);
void ReadWires(FieldReader& reader, std::vector<Wire>& wires);
void CopyWires(FieldCopier& copier, const std::vector<Wire>& from, std::vector<Wire>& to);
std::string TypeIn(const Json& json); // the class that {"type": ...} names; empty where it names none
std::unique_ptr<Tracked> CreateEmbedded(FieldReader& reader); // its fields are still to be read
std::unique_ptr<Tracked> CopyEmbedded(FieldCopier& copier, const Tracked& from);

template <class T>
struct PlainCopy
{
    static void Copy(FieldCopier&, const T& from, T& to) { to = from; }
    static std::string Name() { return classes::NameOf(typeid(T)); }
    static std::string Write(const T&) { return ""; }
};

template <class List>
std::string WriteEach(const List& list);
template <class T>
std::string WriteNumbers(const T& numbers)
{
    std::vector<std::string> parts;
    for (int i = 0; i < T::length(); ++i) parts.push_back(WriteNumber(numbers[i]));
    return WriteList(parts);
}
}

template <>
struct FieldTraits<bool> : detail::PlainCopy<bool>
{
    static void Read(FieldReader& reader, bool& value)
    {
        const bool* read = detail::BoolIn(reader);
        read ? void(value = *read) : reader.Problem("expected true or false");
    }
    static std::string Write(bool value) { return value ? "true" : "false"; }
};

template <class T>
requires std::is_arithmetic_v<T>
struct FieldTraits<T> : detail::PlainCopy<T>
{
    static void Read(FieldReader& reader, T& value)
    {
        const auto number = detail::NumberIn(reader);
        if (!number) return reader.Problem("expected a number");
        if constexpr (std::is_integral_v<T>)
        {
            using Range = std::numeric_limits<T>;
            const auto whole = detail::WholeNumberIn(reader);
            if (!whole) return reader.Problem("expected a whole number");
            if (!std::in_range<T>(*whole))
                return reader.Problem(fmt::format("expected a number from {} to {}", Range::min(), Range::max()));
            value = static_cast<T>(*whole);
        }
        else
            value = static_cast<T>(*number);
    }
    static std::string Name() { return std::is_integral_v<T> ? "whole number" : "number"; }
    static std::string Write(T value)
    {
        if constexpr (std::is_integral_v<T>)
            return std::to_string(value);
        else
            return detail::WriteNumber(value);
    }
};

template <class T>
requires std::is_enum_v<T>
struct FieldTraits<T> : detail::PlainCopy<T>
{
    static void Read(FieldReader& reader, T& value)
    {
        if (const std::string* name = detail::TextIn(reader))
            if (std::optional<T> member = ParseEnum<T>(*name)) return void(value = *member);
        if (const auto number = detail::WholeNumberIn(reader))
            if (T member = static_cast<T>(*number); !EnumName(member).empty()) return void(value = member);
        reader.Problem("expected one of " + Name());
    }
    static std::string Name()
    {
        std::string names;
        for (std::string_view name : EnumNames<T>())
            if (!name.empty()) names += (names.empty() ? "" : ", ") + std::string(name);
        return names;
    }
    static std::string Write(T value) { return detail::WriteText(EnumName(value)); }
};

template <>
struct FieldTraits<std::string> : detail::PlainCopy<std::string>
{
    static void Read(FieldReader& reader, std::string& value)
    {
        const std::string* text = detail::TextIn(reader);
        text ? void(value = *text) : reader.Problem("expected a text");
    }
    static std::string Name() { return "text"; }
    static std::string Write(const std::string& value) { return detail::WriteText(value); }
};

template <int N>
struct FieldTraits<glm::vec<N, float>> : detail::PlainCopy<glm::vec<N, float>>
{
    static void Read(FieldReader& reader, glm::vec<N, float>& value) { detail::ReadNumbers(reader, &value[0], N); }
    static std::string Name() { return std::to_string(N) + " numbers"; }
    static std::string Write(const glm::vec<N, float>& value) { return detail::WriteNumbers(value); }
};

template <>
struct FieldTraits<Quaternion> : detail::PlainCopy<Quaternion>
{
    static void Read(FieldReader& reader, Quaternion& value)
    {
        Vector3 angles;
        if (detail::ReadNumbers(reader, &angles[0], 3)) value = FromEuler(angles);
    }
    static std::string Name() { return "3 angles"; }
    static std::string Write(const Quaternion& value) { return detail::WriteNumbers(ToEuler(value)); }
};

template <>
struct FieldTraits<Rect> : detail::PlainCopy<Rect>
{
    static void Read(FieldReader& reader, Rect& value) { detail::ReadNumbers(reader, &value.x, 4); }
    static std::string Write(const Rect& value)
    {
        return detail::WriteNumbers(Vector4(value.x, value.y, value.width, value.height));
    }
};

template <>
struct FieldTraits<Color> : detail::PlainCopy<Color>
{
    static void Read(FieldReader& reader, Color& value) { detail::ReadColor(reader, value); }
    static std::string Write(const Color& value) { return detail::WriteColor(value); }
};

template <>
struct FieldTraits<LayerMask> : detail::PlainCopy<LayerMask>
{
    static void Read(FieldReader& reader, LayerMask& value);
};

// A bool, a number, a text or {"object": path}.
template <>
struct FieldTraits<Value>
{
    static void Read(FieldReader& reader, Value& value);
    static void Copy(FieldCopier& copier, const Value& from, Value& to);
    static std::string Name() { return "bool, number, text or object"; }
    static std::string Write(const Value&) { return ""; }
};

template <class T>
struct FieldTraits<std::vector<T>>
{
    static void Read(FieldReader& reader, std::vector<T>& list)
    {
        const auto length = detail::LengthOfList(reader);
        if (!length) return reader.Problem("expected a list");
        list = std::vector<T>(*length); // its full size first: references are set in place later
        for (size_t i = 0; i < list.size(); ++i)
        {
            FieldReader::Inside inside(reader, i);
            if constexpr (std::is_same_v<T, bool>)
            {
                bool one = false;
                detail::ReadItem(reader, i, &one, FieldTypeOf<bool>());
                list[i] = one;
            }
            else
                detail::ReadItem(reader, i, &list[i], FieldTypeOf<T>());
        }
    }
    static void Copy(FieldCopier& copier, const std::vector<T>& from, std::vector<T>& to)
    {
        if constexpr (std::is_same_v<T, bool>)
            to = from;
        else
        {
            to = std::vector<T>(from.size());
            for (size_t i = 0; i < from.size(); ++i) FieldTraits<T>::Copy(copier, from[i], to[i]);
        }
    }
    static std::string Name() { return "list of " + FieldTraits<T>::Name(); }
    static std::string Write(const std::vector<T>& list) { return detail::WriteEach(list); }
};

template <class T, size_t N>
struct FieldTraits<std::array<T, N>>
{
    static void Read(FieldReader& reader, std::array<T, N>& list)
    {
        if (detail::LengthOfList(reader) != N) return reader.Problem("expected a list of " + std::to_string(N));
        for (size_t i = 0; i < N; ++i)
        {
            FieldReader::Inside inside(reader, i);
            detail::ReadItem(reader, i, &list[i], FieldTypeOf<T>());
        }
    }
    static void Copy(FieldCopier& copier, const std::array<T, N>& from, std::array<T, N>& to)
    {
        for (size_t i = 0; i < N; ++i) FieldTraits<T>::Copy(copier, from[i], to[i]);
    }
    static std::string Name() { return "list of " + std::to_string(N) + " " + FieldTraits<T>::Name(); }
    static std::string Write(const std::array<T, N>& list) { return detail::WriteEach(list); }
};

// Keys are texts or members of an enumeration.
template <class K, class T>
struct FieldTraits<std::map<K, T>>
{
    static void Read(FieldReader& reader, std::map<K, T>& map)
    {
        if (!detail::IsRecord(reader)) return reader.Problem("expected an object with keys");
        map.clear();
        for (auto& [name, value] : detail::MembersOf(reader))
        {
            FieldReader::Inside inside(reader, std::string_view(name));
            if constexpr (std::is_same_v<K, std::string>)
                reader.Read(*value, map[name]);
            else if (std::optional<K> key = ParseEnum<K>(name))
                reader.Read(*value, map[*key]);
            else
                reader.Problem("no such member");
        }
    }
    static void Copy(FieldCopier& copier, const std::map<K, T>& from, std::map<K, T>& to)
    {
        to.clear();
        for (auto& [key, value] : from) FieldTraits<T>::Copy(copier, value, to[key]);
    }
    static std::string Name() { return fmt::format("{} for each {}", FieldTraits<T>::Name(), FieldTraits<K>::Name()); }
    static std::string Write(const std::map<K, T>& map)
    {
        std::vector<std::string> parts;
        for (auto& [key, value] : map)
            parts.push_back(FieldTraits<K>::Write(key) + ": " + FieldTraits<T>::Write(value));
        return detail::WriteList(parts, '{', '}');
    }
};

template <class T>
struct FieldTraits<std::optional<T>>
{
    static void Read(FieldReader& reader, std::optional<T>& value)
    {
        value.reset();
        if (!detail::IsNull(reader)) reader.Read(reader.Value(), value.emplace());
    }
    static void Copy(FieldCopier& copier, const std::optional<T>& from, std::optional<T>& to)
    {
        to.reset();
        if (from) FieldTraits<T>::Copy(copier, *from, to.emplace());
    }
    static std::string Name() { return FieldTraits<T>::Name(); }
    static std::string Write(const std::optional<T>& value) { return value ? FieldTraits<T>::Write(*value) : "null"; }
};

template <class T>
struct FieldTraits<Ref<T>>
{
    static void Read(FieldReader& reader, Ref<T>& reference)
    {
        reference = nullptr;
        if (detail::IsNull(reader)) return;
        const std::string* text = detail::TextIn(reader);
        if (!text) return reader.Problem("expected a path");
        const std::string& path = *text;
        if (path.empty()) return;
        if constexpr (std::is_base_of_v<Asset, T>)
        {
            reference = resources::Load<T>(path);
            if (reference) return;
            reader.Missing(TypeName(), path, resources::List<T>(""));
            if constexpr (requires { reference = T::Placeholder(); }) reference = T::Placeholder();
        }
        else
            reader.BindLater(
                &reference, path,
                [](void* to, Object* target) {
                    auto& bound = *static_cast<Ref<T>*>(to);
                    if constexpr (std::is_same_v<T, Object>)
                        bound = target;
                    else
                        bound = target->template Get<T>();
                    return bool(bound);
                },
                TypeName());
    }
    static void Copy(FieldCopier& copier, const Ref<T>& from, Ref<T>& to) { to = copier.Follow(from.Get()); }
    static std::string Name() { return std::string(TypeName()); }
    static std::string Write(const Ref<T>&) { return "null"; }

private:
    static std::string_view TypeName()
    {
        if constexpr (requires { T::RegisteredName(); })
            return T::RegisteredName();
        else
            return std::is_base_of_v<Asset, T> ? "asset" : "component of that type";
    }
};

template <class T>
struct FieldTraits<Embedded<T>>
{
    static void Read(FieldReader& reader, Embedded<T>& value)
    {
        value = {};
        if (detail::IsNull(reader)) return;
        std::unique_ptr<Tracked> made = detail::CreateEmbedded(reader);
        if (!made) return;
        T* fits = dynamic_cast<T*>(made.get());
        if (!fits) return reader.Problem("an object of this type does not belong here");
        made.release();
        value = std::unique_ptr<T>(fits);
        reader.ReadObject(reader.Value(), *fits, {"type"}); // now that it stays: its references are set later
    }
    static void Copy(FieldCopier& copier, const Embedded<T>& from, Embedded<T>& to)
    {
        to = from ? std::unique_ptr<T>(dynamic_cast<T*>(detail::CopyEmbedded(copier, *from).release())) : nullptr;
    }
    static std::string Name() { return "{\"type\": a " + classes::NameOf(typeid(T)) + "}"; }
    static std::string Write(const Embedded<T>&) { return "null"; }
};

template <class... Args>
struct FieldTraits<Event<Args...>>
{
    static void Read(FieldReader& reader, Event<Args...>& event) { detail::ReadWires(reader, event.wires); }
    static void Copy(FieldCopier& copier, const Event<Args...>& from, Event<Args...>& to)
    {
        detail::CopyWires(copier, from.wires, to.wires);
    }
    static std::string Name() { return "event"; }
    static std::string Write(const Event<Args...>&) { return "[]"; }
};

// A new object of the same class with the same fields.
template <class T>
std::unique_ptr<T> CopyOf(const T& original)
{
    FieldCopier copier;
    return std::unique_ptr<T>(static_cast<T*>(detail::CopyEmbedded(copier, original).release()));
}

namespace detail
{
template <class List>
std::string WriteEach(const List& list)
{
    std::vector<std::string> parts;
    for (const auto& one : list) parts.push_back(FieldTraits<typename List::value_type>::Write(one));
    return WriteList(parts);
}

template <class T>
struct FilesOf
{
    static const AssetKind* Kind()
    {
        if constexpr (requires { typename T::mapped_type; })
            return FilesOf<typename T::mapped_type>::Kind();
        else if constexpr (requires { typename T::value_type; })
            return FilesOf<typename T::value_type>::Kind();
        else
            return nullptr;
    }
};
template <class T>
requires std::is_base_of_v<Asset, T>
struct FilesOf<Ref<T>>
{
    static const AssetKind* Kind() { return &AssetKindOf<T>(); }
};
}

template <class T>
const FieldType& FieldTypeOf()
{
    static const FieldType type{
        [](FieldReader& reader, void* value) { FieldTraits<T>::Read(reader, *static_cast<T*>(value)); },
        [](FieldCopier& copier, const void* from, void* to) {
            FieldTraits<T>::Copy(copier, *static_cast<const T*>(from), *static_cast<T*>(to));
        },
        &FieldTraits<T>::Name, [](const void* value) { return FieldTraits<T>::Write(*static_cast<const T*>(value)); },
        detail::FilesOf<T>::Kind()};
    return type;
}

}
