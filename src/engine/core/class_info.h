// The class registry: what scene files, templates, data assets and calls by name know of a class.
//
//     class Bell : public engine::Component
//     {
//         COMPONENT(Bell)
//     public:
//         float loudness = 1;
//         void Ring();
//     };
//
//     SCENE_FIELDS(Bell, loudness)          // in the source file, with field_types.h: what scene data may set ...
//     SCENE_OPERATIONS(Bell, Ring)          // ... and call by name
//
// The source file of each class holds SCENE_FIELDS, also where there are none: without it, data doesn't know the class.
// A class inherits the fields and operations of its registered bases. Plain records that stand in fields take
// SCENE_FIELDS too. Data assets and objects that are embedded by class name take SCENE_CLASS instead of COMPONENT.
#pragma once

#include "engine/core/hooks.h"
#include "engine/core/ref.h"
#include "engine/core/value.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace engine
{

class Component;
class Routine;
class FieldReader;
class FieldCopier;

namespace detail
{
struct AssetKind; // assets.h
}

// How a type is read from authored data, copied with a template and shown to authors. There is one for each type.
struct FieldType
{
    void (*read)(FieldReader& reader, void* value);
    void (*copy)(FieldCopier& copier, const void* from, void* to);
    std::string (*name)();                   // "number", "list of Fruit"
    std::string (*write)(const void* value); // as authored data has it; empty where that is of no use
    const detail::AssetKind* files;          // what its texts name, where that is a kind of file
};

template <class T>
const FieldType& FieldTypeOf();
template <class T>
struct FieldTraits; // field_types.h

struct Field
{
    std::string name;
    void* (*address)(void* object); // the field within an object of the class that lists it
    const FieldType* type;
    bool (*isUnset)(const void* value) = nullptr; // only for references that must be set
};

using FieldList = std::vector<Field>;

template <class T>
FieldList& FieldsOf()
{
    static FieldList fields;
    return fields;
}

struct Operation
{
    std::string name;
    ValueKind takes;
    void (*call)(Tracked& target, const Value& value);
};

class ClassInfo
{
public:
    std::string name;
    int number = 0; // in the order of registration
    const std::type_info* type = nullptr;
    HookSet hooks = 0;
    FieldList* fields = nullptr;
    std::vector<Operation> operations;
    std::vector<const ClassInfo& (*)()> neighbours; // that it needs on its object
    std::unique_ptr<Tracked> (*create)() = nullptr; // none for an abstract class
    void* (*cast)(Tracked* object) = nullptr;       // to the class that lists the fields
    bool isAddedByCode = false;                     // somewhere an object.Add<Class>()

    // The nearest registered class that this one derives from.
    const ClassInfo* Base() const;
    const Field* FindField(std::string_view name) const; // its own before a base's
    std::vector<std::string> FieldNames() const;         // with those of its bases
    bool DerivesFrom(const ClassInfo& other) const;

    // The operation of that name which takes the value, or the nearest thing to it; its own before a base's.
    const Operation* FindOperation(std::string_view name, const Value& value) const;
    bool HasOperation(std::string_view name) const;
    // What an author may write and call: its bases, its fields with their types and defaults, its operations.
    std::string Describe() const;

private:
    const ClassInfo* base = nullptr; // set when all classes are registered
};

// Calls an operation by name. False where the target's class has none that takes the value.
bool CallOperation(Tracked& target, std::string_view name, const Value& value = {});

namespace classes
{
const ClassInfo* Find(std::string_view name);
const ClassInfo* Find(std::type_index type);
// "Class.Operation", as data names a call.
bool HasOperation(std::string_view call);
// All that there are.
std::vector<std::string> Names();
std::vector<std::string> Calls();
// Of any type: "Bell" or "Range<Bell>", and "game::Bell".
std::string NameOf(const std::type_info& type);
std::string FullNameOf(const std::type_info& type);
}

namespace detail
{

ClassInfo& AddClass(std::string name, const std::type_info& type);
// Where a class lists its fields. Two files that have one each know two classes of one name: the linker has made one of them, so
// the game can't run.
void SetSource(const char*& source, const char* file, const std::type_info& type);
template <class T>
inline const char* sourceOf = nullptr;
// Not within the templates below: each would compile it anew.
void AddField(FieldList& fields, const char* name, void* (*address)(void*), const FieldType& type);
void NeedField(FieldList& fields, std::string_view name, bool (*isUnset)(const void*));
void AddOperation(ClassInfo& info, const char* name, ValueKind takes, void (*call)(Tracked&, const Value&));

template <class T>
ClassInfo& ClassOf()
{
    static_assert(
        requires { T::RegisteredName(); }, "the class lacks its COMPONENT line, or SCENE_CLASS");
    static ClassInfo& info = AddClass(std::string(T::RegisteredName()), typeid(T));
    return info;
}

template <class T>
bool RegisterClass()
{
    ClassInfo& info = ClassOf<T>();
    info.fields = &FieldsOf<T>();
    info.cast = [](Tracked* object) -> void* { return static_cast<T*>(object); };
    if constexpr (requires { T::template OverriddenHooks<T>(); }) info.hooks = T::template OverriddenHooks<T>();
    if constexpr (std::is_default_constructible_v<T>)
        info.create = [] { return std::unique_ptr<Tracked>(new T); }; // make_unique<T> would take long to compile
    return true;
}
template <class T>
inline bool isRegistered = RegisterClass<T>();
template <class T>
inline bool isAddedByCode = (ClassOf<T>().isAddedByCode = true);

// Compiling what creates a class is slow, so a header leaves it to the lists in the class's source file.
constexpr bool IsSource(std::string_view file) { return file.ends_with(".cpp"); }
template <class T, bool InSource>
constexpr const bool* RegisterInSourceFile()
{
    if constexpr (InSource)
        return &isRegistered<T>;
    else
        return nullptr;
}
template <class T>
void RegisterListed()
{
    if constexpr (requires { typename T::ThisClass; })
        if constexpr (std::is_same_v<typename T::ThisClass, T>) static_cast<void>(&isRegistered<T>);
}

// A type of C++ that takes the given kind of value.
template <class T, class Given>
constexpr bool Takes = std::is_same_v<T, Given>;
template <class T>
constexpr bool Takes<T, int> = (std::is_integral_v<T> && !std::is_same_v<T, bool>) || std::is_enum_v<T>;
template <class T>
constexpr bool Takes<T, float> = std::is_floating_point_v<T>;
template <class T>
constexpr bool Takes<T, std::string> = std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>;

// Converts to exactly the type that an operation takes, so that overloads are told apart.
template <class Given>
struct Argument
{
    const Given& given;
    template <class T>
    requires Takes<T, Given>
    operator T() const { return static_cast<T>(given); }
};
void StartOperation(Tracked& target, Routine routine);
Tracked* FindForArgument(Tracked* given, const std::type_info& type, bool (*fits)(Tracked*));

template <>
struct Argument<Ref<Tracked>>
{
    const Ref<Tracked>& given;
    template <class T>
    requires std::is_base_of_v<Tracked, T>
    operator T*() const
    {
        return dynamic_cast<T*>(
            FindForArgument(given, typeid(T), [](Tracked* o) { return dynamic_cast<T*>(o) != nullptr; }));
    }
    template <class T>
    requires std::is_base_of_v<Tracked, T>
    operator Ref<T>() const { return Ref<T>(operator T*()); }
};

template <class T, class Call, class... Given>
void RunOperation(Tracked& target, Given... given)
{
    using Result = std::invoke_result_t<Call, T&, Given...>;
    if constexpr (std::is_same_v<Result, Routine>)
        StartOperation(target, Call{}(static_cast<T&>(target), given...));
    else
        static_cast<void>(Call{}(static_cast<T&>(target), given...));
}

template <class T, class Call, class Given>
void AddOverload(const char* name)
{
    if constexpr (std::is_invocable_v<Call, T&, Argument<Given>>)
        AddOperation(ClassOf<T>(), name, KindOf(Given()), [](Tracked& target, const Value& value) {
            RunOperation<T, Call>(target, Argument<Given>{std::get<Given>(value)});
        });
}

// Lists one overload for each kind of value that the operation takes.
template <class T, class Call, class... Given>
void AddOverloads(const char* name, std::type_identity<std::variant<std::monostate, Given...>>)
{
    static_assert(std::is_invocable_v<Call, T&> || (std::is_invocable_v<Call, T&, Argument<Given>> || ...),
                  "data can only call a method that takes nothing or one bool, int, float, text or object");
    if constexpr (std::is_invocable_v<Call, T&>)
        AddOperation(ClassOf<T>(), name, ValueKind::Nothing,
                     [](Tracked& target, const Value&) { RunOperation<T, Call>(target); });
    (AddOverload<T, Call, Given>(name), ...);
}

template <class T, class Call>
void AddOperation(const char* name, Call)
{
    AddOverloads<T, Call>(name, std::type_identity<Value>());
}

template <class T, auto Member>
void AddField(const char* name)
{
    using Type = std::remove_reference_t<decltype(std::declval<T&>().*Member)>;
    static_assert(
        requires { sizeof(FieldTraits<Type>); }, "SCENE_FIELDS needs engine/core/field_types.h");
    AddField(
        FieldsOf<T>(), name, [](void* object) -> void* { return &(static_cast<T*>(object)->*Member); },
        FieldTypeOf<Type>());
}

template <class T, auto Member>
void NeedField(const char* name)
{
    using Type = std::remove_reference_t<decltype(std::declval<T&>().*Member)>;
    NeedField(FieldsOf<T>(), name, [](const void* value) {
        if constexpr (requires(const Type& list) { list.empty(); })
            return static_cast<const Type*>(value)->empty();
        else
            return !*static_cast<const Type*>(value);
    });
}

}

template <class T>
const ClassInfo& ClassOf()
{
    return detail::ClassOf<T>();
}

}

// Registers a class that data may create by name, though not a component: data assets, embedded objects.
#define SCENE_CLASS(T) SCENE_CLASS_AS(T, #T)
// The same under another name, where two classes share theirs.
#define SCENE_CLASS_AS(T, name)                                                                                        \
public:                                                                                                                \
    using ThisClass = T;                                                                                               \
    static constexpr std::string_view RegisteredName() { return name; }                                                \
    const ::engine::ClassInfo& Class() const override { return ::engine::ClassOf<T>(); }                               \
    [[maybe_unused]] static constexpr const bool* registration =                                                       \
        ::engine::detail::RegisterInSourceFile<T, ::engine::detail::IsSource(__FILE__)>();                             \
                                                                                                                       \
private:

// Repeats MACRO(T, member) for up to 64 members.
#define ENGINE_EXPAND(...) ENGINE_EXPAND_2(ENGINE_EXPAND_2(ENGINE_EXPAND_2(ENGINE_EXPAND_2(__VA_ARGS__))))
#define ENGINE_EXPAND_2(...) ENGINE_EXPAND_1(ENGINE_EXPAND_1(ENGINE_EXPAND_1(ENGINE_EXPAND_1(__VA_ARGS__))))
#define ENGINE_EXPAND_1(...) ENGINE_EXPAND_0(ENGINE_EXPAND_0(ENGINE_EXPAND_0(ENGINE_EXPAND_0(__VA_ARGS__))))
#define ENGINE_EXPAND_0(...) __VA_ARGS__
#define ENGINE_PARENTHESES ()
#define ENGINE_EACH(macro, T, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_EACH_NEXT(macro, T, __VA_ARGS__)))
#define ENGINE_EACH_NEXT(macro, T, member, ...)                                                                        \
    macro(T, member) __VA_OPT__(ENGINE_EACH_AGAIN ENGINE_PARENTHESES(macro, T, __VA_ARGS__))
#define ENGINE_EACH_AGAIN() ENGINE_EACH_NEXT

#define ENGINE_JOIN(a, b) ENGINE_JOIN_(a, b)
#define ENGINE_JOIN_(a, b) a##b
#define ENGINE_FIELD(T, member) ::engine::detail::AddField<T, &T::member>(#member);
#define ENGINE_NEED(T, member) ::engine::detail::NeedField<T, &T::member>(#member);
#define ENGINE_OPERATION(T, method)                                                                                    \
    ::engine::detail::AddOperation<T>(                                                                                 \
        #method, [](auto& self, auto... given) -> decltype(self.method(given...)) { return self.method(given...); });
#define ENGINE_LIST(macro, T, ...)                                                                                     \
    static const bool ENGINE_JOIN(sceneList, __COUNTER__) = [] {                                                       \
        ::engine::detail::RegisterListed<T>();                                                                         \
        ENGINE_EACH(macro, T, __VA_ARGS__) return true;                                                                \
    }();

// What authored data may set. Inherited members may be listed where their class is a template.
#define SCENE_FIELDS(T, ...)                                                                                           \
    ENGINE_LIST(ENGINE_FIELD, T, __VA_ARGS__)                                                                          \
    static const bool ENGINE_JOIN(sceneSource, __COUNTER__) =                                                          \
        (::engine::detail::SetSource(::engine::detail::sourceOf<T>, __FILE__, typeid(T)), true);
// The references among them without which the component can't work; the loader names those that are left unset.
#define SCENE_NEEDS(T, ...) ENGINE_LIST(ENGINE_NEED, T, __VA_ARGS__)
// The component that has to stand on the same object; the loader names those without it.
#define SCENE_NEEDS_BESIDE(T, Neighbour)                                                                               \
    static const bool ENGINE_JOIN(sceneNeighbour, __COUNTER__) =                                                       \
        (::engine::detail::ClassOf<T>().neighbours.push_back(&::engine::ClassOf<Neighbour>), true);
// What authored data may call: methods that take nothing or one bool, int, float, text or object.
#define SCENE_OPERATIONS(T, ...) ENGINE_LIST(ENGINE_OPERATION, T, __VA_ARGS__)
