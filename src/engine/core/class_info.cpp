#include "engine/core/class_info.h"

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/routine.h"

#include <algorithm>
#include <cxxabi.h>
#include <deque>
#include <map>

namespace engine
{

namespace
{
struct Registry
{
    std::deque<ClassInfo> classes; // stays where it is
    std::map<std::string, ClassInfo*, std::less<>> byName;
    std::unordered_map<std::type_index, ClassInfo*> byType;
};
Registry& GetRegistry()
{
    static Registry registry;
    return registry;
}

// The registered classes nearest above a type. The compiler's own type information knows the bases, so that no class has
// to name them; a template among the bases is passed over.
const ClassInfo* FindBase(const std::type_info* type)
{
    if (auto* one = dynamic_cast<const abi::__si_class_type_info*>(type))
    {
        if (const ClassInfo* base = classes::Find(*one->__base_type)) return base;
        return FindBase(one->__base_type);
    }
    if (auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(type))
        for (unsigned i = 0; i < several->__base_count; ++i)
        {
            const std::type_info* base = several->__base_info[i].__base_type;
            if (const ClassInfo* found = classes::Find(*base)) return found;
            if (const ClassInfo* found = FindBase(base)) return found;
        }
    return nullptr;
}
}

std::string classes::FullNameOf(const std::type_info& type)
{
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                     std::free);
    return name ? name.get() : type.name();
}

std::string classes::NameOf(const std::type_info& type)
{
    std::string name;
    std::vector<size_t> begins{0}; // of the name at hand, and of those around its brackets
    for (const char c : FullNameOf(type))
    {
        if (c == ':')
        {
            name.resize(begins.back()); // it was a namespace
            continue;
        }
        if ((c == '>' || c == ')') && begins.size() > 1) begins.pop_back();
        name += c;
        if (c == '<' || c == '(') begins.push_back(name.size());
        if (c == ' ') begins.back() = name.size();
    }
    return name;
}

ClassInfo& detail::AddClass(std::string name, const std::type_info& type)
{
    Registry& registry = GetRegistry();
    ClassInfo& info = registry.classes.emplace_back();
    info.name = name;
    info.number = static_cast<int>(registry.classes.size()) - 1;
    info.type = &type;
    if (auto [other, isNew] = registry.byName.emplace(name, &info); !isNew)
        log::Error("scene data can't tell {} from {}: give one another name with COMPONENT_AS or SCENE_CLASS_AS",
                   classes::FullNameOf(type), classes::FullNameOf(*other->second->type));
    registry.byType.emplace(type, &info);
    return info;
}

void detail::SetSource(const char*& source, const char* file, const std::type_info& type)
{
    const char* first = std::exchange(source, file);
    if (!first || std::string_view(first) == file) return;
    fmt::print(stderr, "{} and {} both have a class {}: give one of them another name\n", first, file,
               classes::FullNameOf(type));
    std::_Exit(EXIT_FAILURE);
}

void detail::AddField(FieldList& fields, const char* name, void* (*address)(void*), const FieldType& type)
{
    fields.push_back({name, address, &type});
}

void detail::NeedField(FieldList& fields, std::string_view name, bool (*isUnset)(const void*))
{
    for (Field& field : fields)
        if (field.name == name) field.isUnset = isUnset;
}

void detail::AddOperation(ClassInfo& info, const char* name, ValueKind takes, void (*call)(Tracked&, const Value&))
{
    info.operations.push_back({name, takes, call});
}

const ClassInfo* ClassInfo::Base() const
{
    static const bool found = [] {
        for (ClassInfo& info : GetRegistry().classes) info.base = FindBase(info.type);
        return true;
    }();
    return found ? base : nullptr;
}

const Field* ClassInfo::FindField(std::string_view wanted) const
{
    for (const ClassInfo* info = this; info; info = info->Base())
        if (info->fields)
            for (const Field& field : *info->fields)
                if (field.name == wanted) return &field;
    return nullptr;
}

std::vector<std::string> ClassInfo::FieldNames() const
{
    std::vector<std::string> names;
    for (const ClassInfo* info = this; info; info = info->Base())
        if (info->fields) std::ranges::transform(*info->fields, std::back_inserter(names), &Field::name);
    return names;
}

bool ClassInfo::DerivesFrom(const ClassInfo& other) const
{
    for (const ClassInfo* info = this; info; info = info->Base())
        if (info == &other) return true;
    return false;
}

bool ClassInfo::HasOperation(std::string_view wanted) const
{
    for (const ClassInfo* info = this; info; info = info->Base())
        if (std::ranges::any_of(info->operations, [&](const Operation& o) { return o.name == wanted; })) return true;
    return false;
}

const Operation* ClassInfo::FindOperation(std::string_view wanted, const Value& value) const
{
    // In order: the value's own kind, a float for a whole number, nothing at all.
    const ValueKind kind = KindOf(value);
    for (ValueKind fits : {kind, kind == ValueKind::Int ? ValueKind::Float : kind, ValueKind::Nothing})
        for (const ClassInfo* info = this; info; info = info->Base())
            for (const Operation& operation : info->operations)
                if (operation.takes == fits && operation.name == wanted) return &operation;
    return nullptr;
}

bool CallOperation(Tracked& target, std::string_view name, const Value& value)
{
    const Operation* operation = target.Class().FindOperation(name, value);
    if (!operation) return false;
    if (const int* number = std::get_if<int>(&value); number && operation->takes == ValueKind::Float)
        operation->call(target, static_cast<float>(*number));
    else
        operation->call(target, value);
    return true;
}

void detail::StartOperation(Tracked& target, Routine routine)
{
    if (auto* component = dynamic_cast<Component*>(&target)) component->StartRoutine(std::move(routine));
}

// An operation that takes a component may be handed its object, and the other way round.
Tracked* detail::FindForArgument(Tracked* given, const std::type_info& type, bool (*fits)(Tracked*))
{
    if (!given || fits(given)) return given;
    if (auto* component = dynamic_cast<Component*>(given))
        if (type == typeid(Object)) return &component->Owner();
    if (auto* object = dynamic_cast<Object*>(given))
        for (const auto& component : object->Components())
            if (fits(component.get())) return component.get();
    return nullptr;
}

const ClassInfo* classes::Find(std::string_view name)
{
    auto& byName = GetRegistry().byName;
    auto found = byName.find(name);
    return found == byName.end() ? nullptr : found->second;
}

const ClassInfo* classes::Find(std::type_index type)
{
    auto& byType = GetRegistry().byType;
    auto found = byType.find(type);
    return found == byType.end() ? nullptr : found->second;
}

bool classes::HasOperation(std::string_view call)
{
    const size_t dot = call.find('.');
    const ClassInfo* info = Find(call.substr(0, dot));
    return info && dot != std::string_view::npos && info->HasOperation(call.substr(dot + 1));
}

std::vector<std::string> classes::Names()
{
    std::vector<std::string> names;
    for (auto& [name, info] : GetRegistry().byName) names.push_back(name);
    return names;
}

std::vector<std::string> classes::Calls()
{
    std::vector<std::string> calls;
    for (auto& [name, info] : GetRegistry().byName)
        for (const ClassInfo* from = info; from; from = from->Base())
            for (const Operation& operation : from->operations) calls.push_back(name + "." + operation.name);
    return calls;
}

}
