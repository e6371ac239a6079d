#include "engine/core/asset_store.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/palette.h"
#include "engine/core/text.h"
#include <nlohmann/json.hpp>

namespace engine
{

bool detail::IsNull(const FieldReader& reader) { return reader.Value().is_null(); }
bool detail::IsRecord(const FieldReader& reader) { return reader.Value().is_object(); }
const bool* detail::BoolIn(const FieldReader& reader) { return reader.Value().get_ptr<const bool*>(); }
const std::string* detail::TextIn(const FieldReader& reader) { return reader.Value().get_ptr<const std::string*>(); }
std::optional<int64_t> detail::WholeNumberIn(const FieldReader& reader)
{
    return reader.Value().is_number_integer() ? std::optional(reader.Value().get<int64_t>()) : std::nullopt;
}
std::optional<double> detail::NumberIn(const FieldReader& reader)
{
    return reader.Value().is_number() ? std::optional(reader.Value().get<double>()) : std::nullopt;
}
std::optional<size_t> detail::LengthOfList(const FieldReader& reader)
{
    return reader.Value().is_array() ? std::optional(reader.Value().size()) : std::nullopt;
}
void detail::ReadItem(FieldReader& reader, size_t index, void* value, const FieldType& type)
{
    reader.Read(reader.Value()[index], value, type);
}
std::vector<std::pair<std::string, const Json*>> detail::MembersOf(const FieldReader& reader)
{
    std::vector<std::pair<std::string, const Json*>> members;
    for (auto& [name, value] : reader.Value().items()) members.emplace_back(name, &value);
    return members;
}

namespace
{
// The paths of all objects that stand where the one with this path should.
std::vector<std::string> PathsBeside(const std::string& path, Object* from, Object* root)
{
    const size_t name = path.rfind('/') + 1; // 0 for a path without a slash
    const std::string above = path.substr(0, name);
    const bool fromRoots = above.starts_with('/');
    if (fromRoots) from = root;
    const Object* parent = from ? from->Find(std::string_view(above).substr(fromRoots)) : nullptr;
    std::vector<std::string> paths;
    if (parent)
        for (const Object* child : parent->Children()) paths.push_back(above + child->name);
    return paths;
}
}

// "HUD" of "/HUD/Speed".
static std::string_view FirstName(std::string_view path)
{
    path.remove_prefix(path.starts_with('/'));
    return path.substr(0, path.find('/'));
}

FieldReader::FieldReader(std::string file) : source(std::move(file))
{
    const std::string assets = resources::AssetFolder().string() + "/";
    if (source.starts_with(assets)) source.erase(0, assets.size());
}

void FieldReader::Read(const Json& json, void* into, const FieldType& type)
{
    const Json* outer = std::exchange(value, &json);
    try
    {
        type.read(*this, into);
    }
    catch (const Json::exception& error)
    {
        Problem(error.what());
    }
    value = outer;
}

void FieldReader::ReadRecord(const Json& json, void* record, const FieldList& fields)
{
    for (auto& [name, value] : json.items())
    {
        Inside inside(*this, std::string_view(name));
        auto found = std::ranges::find(fields, name, &Field::name);
        if (found != fields.end())
            Read(value, found->address(record), *found->type);
        else
        {
            std::vector<std::string> known;
            std::ranges::transform(fields, std::back_inserter(known), &Field::name);
            MissingField(name, known);
        }
    }
}

bool FieldReader::ReadField(const Json& json, Tracked& object, std::string_view name)
{
    for (const ClassInfo* info = &object.Class(); info; info = info->Base())
        if (info->fields)
            for (const Field& field : *info->fields)
                if (field.name == name)
                {
                    void* into = field.address(info->cast(&object));
                    const void* outer = this->field;
                    if (!outer)
                    {
                        // A "set" may name the field again, by another path: references into its old value would dangle.
                        this->field = into;
                        pending.erase(std::remove_if(pending.begin() + objectBegins, pending.end(),
                                                     [&](const Pending& p) { return p.field == into; }),
                                      pending.end());
                    }
                    Read(json, into, *field.type);
                    this->field = outer;
                    return true;
                }
    return false;
}

void FieldReader::ReadObject(const Json& json, Tracked& object, std::initializer_list<std::string_view> ignored)
{
    Inside type(*this, std::string_view(object.Class().name));
    for (auto& [name, value] : json.items())
    {
        if (std::ranges::find(ignored, name) != ignored.end()) continue;
        Inside inside(*this, std::string_view(name));
        if (!ReadField(value, object, name)) MissingField(name, object.Class().FieldNames());
    }
}

std::string FieldReader::Trail() const
{
    std::string text;
    for (auto& part : trail)
        if (auto* name = std::get_if<std::string_view>(&part))
            text += (text.empty() ? "" : ".") + std::string(*name);
        else
            text += "[" + std::to_string(std::get<size_t>(part)) + "]";
    return text;
}

std::string FieldReader::Place() const
{
    std::string place = source;
    if (object) place += ": " + object->Path();
    const std::string field = Trail();
    return field.empty() ? place : place + ": " + field;
}

void FieldReader::Problem(const std::string& text) const { log::Error("{}: {}", Place(), text); }

void FieldReader::Missing(std::string_view kind, std::string_view name, const std::vector<std::string>& known) const
{
    if (const std::string circle = AssetStore::Get().CircleTo(name); kind == "template" && !circle.empty())
        return Problem("the templates " + circle + " need each other");
    const std::string nearest = text::Nearest(name, known);
    if (nearest == name && !name.empty())
        Problem(fmt::format("\"{}\" is broken, or not a {}", name, kind));
    else
        Problem(fmt::format("there is no {} \"{}\"{}", kind, name, text::DidYouMean(nearest)));
}

void FieldReader::MissingField(std::string_view name, const std::vector<std::string>& known) const
{
    const std::string nearest = text::Nearest(name, known);
    if (known.empty())
        Problem("there is no such field; the class lists no SCENE_FIELDS");
    else if (nearest.empty())
        Problem(fmt::format("there is no such field, only {}", fmt::join(known, ", ")));
    else
        Problem("there is no such field" + text::DidYouMean(nearest));
}

void FieldReader::BindLater(void* reference, std::string path, Bind bind, std::string_view component,
                            bool mayBeElsewhere)
{
    pending.push_back(
        {field, reference, std::move(path), bind, std::string(component), mayBeElsewhere, object, Trail()});
}

void FieldReader::BindReferences()
{
    constexpr std::string_view Template = "template:";
    for (Pending& p : std::exchange(pending, {}))
    {
        Object* target = nullptr;
        if (p.path.starts_with(Template))
            target = resources::Load<Object>(std::string_view(p.path).substr(Template.size()));
        else if (p.path.starts_with('/') && root)
            target = root->Find(std::string_view(p.path).substr(1));
        else if (p.from)
            target = p.from->Find(p.path);
        // Another scene may bring it, but not below what stands here.
        const bool isElsewhere = !target && p.mayBeElsewhere && !(root && root->Find(FirstName(p.path)));
        if (isElsewhere || (target && p.bind(p.reference, target))) continue;
        object = p.from;
        trail = {std::string_view(p.trail)};
        if (target)
            Problem(fmt::format("\"{}\" has no {}", p.path, p.component));
        else if (p.path.starts_with(Template))
            Missing("template", p.path.substr(Template.size()), resources::List<Object>(""));
        else
            Missing("object", p.path, PathsBeside(p.path, p.from, root));
        trail.clear();
    }
    object = nullptr;
}

void FieldCopier::CopyObject(const Tracked& from, Tracked& to)
{
    for (const ClassInfo* info = &from.Class(); info; info = info->Base())
        if (info->fields)
            for (const Field& field : *info->fields)
                field.type->copy(*this, field.address(info->cast(const_cast<Tracked*>(&from))),
                                 field.address(info->cast(&to)));
}

bool detail::ReadNumbers(FieldReader& reader, float* numbers, int count)
{
    const Json& json = reader.Value();
    bool fits = json.is_array() && static_cast<int>(json.size()) == count;
    for (int i = 0; fits && i < count; ++i) fits = json[i].is_number();
    if (!fits)
    {
        reader.Problem("expected " + std::to_string(count) + " numbers");
        return false;
    }
    for (int i = 0; i < count; ++i) numbers[i] = json[i].get<float>();
    return true;
}

void detail::ReadColor(FieldReader& reader, Color& color)
{
    const Json& json = reader.Value();
    if (!json.is_string())
    {
        if (json.is_array() && json.size() == 3)
            ReadNumbers(reader, &color.r, 3);
        else
            ReadNumbers(reader, &color.r, 4);
        return;
    }
    if (auto named = palette::Parse(json.get_ref<const std::string&>()))
        color = *named;
    else
        reader.Problem("expected a colour like \"#ff8800\", or a name from settings/colors.json");
}

void FieldTraits<Value>::Read(FieldReader& reader, Value& value)
{
    const Json& json = reader.Value();
    value = {};
    if (json.is_boolean())
        value = json.get<bool>();
    else if (json.is_number_integer())
        value = json.get<int>();
    else if (json.is_number())
        value = json.get<float>();
    else if (json.is_string())
        value = json.get<std::string>();
    else if (json.is_object() && json.contains("object"))
        reader.BindLater(&value, json["object"], [](void* to, Object* target) {
            *static_cast<engine::Value*>(to) = Ref<Tracked>(target);
            return true;
        });
    else if (!json.is_null())
        reader.Problem("expected a bool, a number, a text or {\"object\": path}");
}

void FieldTraits<Value>::Copy(FieldCopier& copier, const Value& from, Value& to)
{
    to = from;
    if (auto* object = std::get_if<Ref<Tracked>>(&to)) *object = copier.Follow(object->Get());
}

void detail::ReadWires(FieldReader& reader, std::vector<Wire>& wires)
{
    const Json& json = reader.Value();
    if (!json.is_array()) return reader.Problem("expected a list of calls");
    wires = std::vector<Wire>(json.size());
    for (size_t i = 0; i < wires.size(); ++i)
    {
        FieldReader::Inside inside(reader, i);
        const Json& one = json[i];
        Wire& wire = wires[i];
        if (!one.is_object() || !one.contains("call"))
        {
            reader.Problem("expected {\"target\": ..., \"call\": \"Class.Operation\"}");
            continue;
        }
        wire.call = one["call"];
        std::string path = one.value("target", ".");
        wire.place = reader.Place();
        if (path.starts_with('/')) wire.path = path;
        const std::string className = wire.call.substr(0, wire.call.find('.'));
        reader.BindLater(
            &wire, path,
            [](void* to, Object* target) {
                auto& bound = *static_cast<Wire*>(to);
                bound.target = target;
                return !classes::HasOperation(bound.call) || bound.Receiver(*target);
            },
            className, path.starts_with('/')); // the target may come with another scene
        if (auto with = one.find("with"); with != one.end())
        {
            wire.constant = true;
            reader.Read(*with, wire.with);
        }
        if (!classes::HasOperation(wire.call))
            reader.Missing("operation", wire.call, classes::Calls());
        else if (KindOf(wire.with) != ValueKind::Nothing && // an object comes later
                 !classes::Find(className)->FindOperation(wire.call.substr(className.size() + 1), wire.with))
            reader.Problem(fmt::format("{} does not take {}", wire.call, Describe(KindOf(wire.with))));
    }
}

void detail::CopyWires(FieldCopier& copier, const std::vector<Wire>& from, std::vector<Wire>& to)
{
    to = from;
    for (Wire& wire : to)
    {
        wire.target = copier.Follow(wire.target.Get());
        FieldTraits<Value>::Copy(copier, Value(wire.with), wire.with);
    }
}

std::string detail::TypeIn(const Json& json)
{
    const auto type = json.find("type"); // the end for what is no object
    return type != json.end() && type->is_string() ? type->get<std::string>() : "";
}

std::unique_ptr<Tracked> detail::CreateEmbedded(FieldReader& reader)
{
    const std::string type = TypeIn(reader.Value());
    const ClassInfo* info = classes::Find(type);
    std::unique_ptr<Tracked> made = info && info->create ? info->create() : nullptr;
    if (!made) reader.Missing("class", type, classes::Names());
    return made;
}

std::unique_ptr<Tracked> detail::CopyEmbedded(FieldCopier& copier, const Tracked& from)
{
    auto copy = from.Class().create();
    copier.CopyObject(from, *copy);
    return copy;
}

}
