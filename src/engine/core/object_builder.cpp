#include "engine/core/object_builder.h"

#include "engine/core/asset_store.h"
#include "engine/core/log.h"
#include "engine/core/runtime.h"

#include <nlohmann/json.hpp>
#include <set>

namespace engine
{

namespace
{
const std::set<std::string_view> ObjectKeys = {"name",  "tag",      "layer",      "active",   "position", "rotation",
                                               "scale", "template", "components", "children", "set"};
constexpr std::string_view ForScripts = "tools"; // what those in tools/ have to know of a template
}

bool ObjectBuilder::ReadScene(Scene& scene)
{
    auto file = AssetStore::SceneFile(scene.name);
    const std::optional<Json> json = AssetStore::Get().TakeDocument(file);
    if (!json) return false;
    if (!json->is_object() || !json->contains("objects") || !json->at("objects").is_array())
        return log::Error("{} is broken: a scene has a list of \"objects\"", file.string()), false;

    ObjectBuilder builder(file.string());
    // A stand-in for the scene: while the objects are read, "/" starts at its children.
    Object top;
    builder.reader.root = &top;
    for (const Json& one : json->at("objects"))
        if (auto object = builder.Build(one, &top)) top.children.push_back(object.release());
    builder.reader.BindReferences();
    for (Object* root : top.children) builder.CheckNeeds(*root);
    scene.roots = std::exchange(top.children, {});
    for (Object* root : scene.roots) root->parent = nullptr;
    return true;
}

void ObjectBuilder::ReadTemplate(const std::filesystem::path& file, std::unique_ptr<Tracked>& tree)
{
    const std::optional<Json> json = AssetStore::Get().TakeDocument(file);
    if (!json) return;
    constexpr size_t MostParts = 5000; // a car has some two hundred
    ObjectBuilder builder(file.string());
    if (!AssetStore::IsShipped(file)) builder.room = MostParts;
    Object top;
    builder.reader.root = &top;
    auto built = builder.Build(*json, &top);
    if (built && builder.room == 0) log::Error("{} is left out: it has more than {} parts", file.string(), MostParts);
    if (!built || builder.room == 0) return;
    Object& object = *built;
    if (object.name.empty()) // "Lamp.template.json"
        object.name = file.stem().stem().string();
    tree = std::move(built);
    top.children.push_back(&object);
    builder.reader.BindReferences();
    top.children.clear();
    object.parent = nullptr;
}

template <class T>
void ObjectBuilder::ReadKey(const Json& json, const char* key, T& value)
{
    auto found = json.find(key);
    if (found == json.end()) return;
    FieldReader::Inside inside(reader, key);
    reader.Read(*found, value);
}

size_t ObjectBuilder::PartsOf(const Object& tree)
{
    size_t count = 1 + tree.components.size();
    for (const Object* child : tree.children) count += PartsOf(*child);
    return count;
}

bool ObjectBuilder::TakeRoom(size_t parts)
{
    if (room) *room -= std::min(*room, parts);
    return room != 0;
}

std::unique_ptr<Object> ObjectBuilder::Build(const Json& json, Object* parent)
{
    if (!json.is_object())
    {
        reader.Problem("expected an object");
        return nullptr;
    }
    std::string from;
    ReadKey(json, "template", from);
    const bool isWhole = AssetStore::Get().CircleTo(from).empty();
    const Object* original = !from.empty() && isWhole ? resources::Load<Object>(from) : nullptr;
    if (room && !TakeRoom(original ? PartsOf(*original) : 1)) return nullptr;
    std::unique_ptr<Object> object = original ? Copy(*original) : std::make_unique<Object>();
    object->parent = parent;
    ReadKey(json, "name", object->name);

    Object* outer = std::exchange(reader.object, object.get());
    const size_t outerBegins = std::exchange(reader.objectBegins, reader.pending.size());
    if (!original && !from.empty()) reader.Missing("template", from, resources::List<Object>(""));
    for (auto& [key, value] : json.items())
        if (!ObjectKeys.contains(key) && key != ForScripts) reader.Problem("an object has no \"" + key + "\"");
    ReadPlace(json, *object);
    if (auto changes = json.find("set"); changes != json.end())
        for (auto& [path, value] : changes->items()) Override(path, value, *object);
    AddParts(json, *object); // after the changes, which are for the template's own parts
    reader.object = outer;
    reader.objectBegins = outerBegins;
    return object;
}

void ObjectBuilder::AddParts(const Json& json, Object& object)
{
    if (auto components = json.find("components"); components != json.end())
        for (const Json& component : *components) AddComponent(component, object);
    if (auto children = json.find("children"); children != json.end())
        for (const Json& child : *children)
            if (auto built = Build(child, &object)) object.children.push_back(built.release());
}

void ObjectBuilder::ReadPlace(const Json& json, Object& object)
{
    ReadKey(json, "tag", object.tag);
    ReadKey(json, "active", object.switchedOn);
    ReadKey(json, "position", object.localPosition);
    ReadKey(json, "rotation", object.localRotation);
    if (auto scale = json.find("scale"); scale != json.end() && scale->is_number())
        object.localScale = Vector3(scale->get<float>());
    else
        ReadKey(json, "scale", object.localScale);
    std::string layer;
    ReadKey(json, "layer", layer);
    if (!layer.empty())
    {
        int index = layers::Index(layer);
        index < 0 ? reader.Problem("there is no layer \"" + layer + "\"") : void(object.layer = index);
    }
}

void ObjectBuilder::AddComponent(const Json& json, Object& object)
{
    if (!TakeRoom(1)) return;
    const std::string type = detail::TypeIn(json);
    const ClassInfo* info = classes::Find(type);
    std::unique_ptr<Tracked> made = info && info->create ? info->create() : nullptr;
    auto* component = dynamic_cast<Component*>(made.get());
    if (!component) return reader.Missing("component", type, classes::Names());
    made.release();
    component->owner = &object;
    object.components.emplace_back(component);
    ReadKey(json, "enabled", component->enabled);
    reader.ReadObject(json, *component, {"type", "enabled"});
}

// "Light.intensity" of the object itself, "Bulb/Light.intensity" of one below it, "Bulb/active". "Bulb/children"
// and "Bulb/components" add to what is there.
void ObjectBuilder::Override(const std::string& path, const Json& value, Object& object)
{
    FieldReader::Inside inside(reader, path);
    size_t slash = path.rfind('/');
    Object* target = slash == std::string::npos ? &object : object.Find(path.substr(0, slash));
    if (!target) return reader.Problem("its template has no such object");
    std::string last = path.substr(slash == std::string::npos ? 0 : slash + 1);
    size_t dot = last.find('.');
    if (dot == std::string::npos && !ObjectKeys.contains(last))
        return reader.Problem("expected \"Child/Component.field\"");
    Object* outer = std::exchange(reader.object, target);
    if (dot == std::string::npos)
    {
        const Json part{{last, value}};
        ReadPlace(part, *target);
        AddParts(part, *target);
        reader.object = outer;
        return;
    }
    const ClassInfo* info = classes::Find(std::string_view(last).substr(0, dot));
    std::string field = last.substr(dot + 1);
    bool done = false;
    for (auto& component : target->components)
        if (!done && info && component->Class().DerivesFrom(*info))
        {
            done = true;
            if (field == "enabled")
                reader.Read(value, component->enabled);
            else if (!reader.ReadField(value, *component, field))
                reader.MissingField(field, component->Class().FieldNames());
        }
    if (!done) reader.Problem("its template has no such component");
    reader.object = outer;
}

void ObjectBuilder::CheckNeeds(Object& object)
{
    for (auto& component : object.components)
        for (const ClassInfo* info = &component->Class(); info; info = info->Base())
        {
            for (const auto neighbour : info->neighbours)
                if (std::ranges::none_of(object.components,
                                         [&](auto& other) { return other->Class().DerivesFrom(neighbour()); }))
                {
                    reader.object = &object;
                    reader.Problem(fmt::format("{} needs a {} beside it", component->Class().name, neighbour().name));
                }
            if (info->fields)
                for (const Field& field : *info->fields)
                    if (field.isUnset && field.isUnset(field.address(info->cast(component.get()))))
                    {
                        reader.object = &object;
                        reader.Problem(
                            fmt::format("{} needs its {}, which is not set", component->Class().name, field.name));
                    }
        }
    for (Object* child : object.children) CheckNeeds(*child);
}

std::unique_ptr<Object> ObjectBuilder::CopyShape(const Object& original, FieldCopier& copier)
{
    auto copy = std::make_unique<Object>();
    copier.copies[&original] = copy.get();
    copy->name = original.name;
    copy->tag = original.tag;
    copy->layer = original.layer;
    copy->switchedOn = original.switchedOn;
    copy->localPosition = original.localPosition;
    copy->localRotation = original.localRotation;
    copy->localScale = original.localScale;
    for (auto& component : original.components)
    {
        auto made = component->Class().create();
        auto* same = static_cast<Component*>(made.release());
        same->owner = copy.get();
        same->enabled = component->enabled;
        copy->components.emplace_back(same);
        copier.copies[component.get()] = same;
    }
    for (Object* child : original.children)
    {
        Object* below = CopyShape(*child, copier).release();
        below->parent = copy.get();
        copy->children.push_back(below);
    }
    return copy;
}

std::unique_ptr<Object> ObjectBuilder::Copy(const Object& original)
{
    FieldCopier copier;
    auto copy = CopyShape(original, copier);
    for (auto& [from, to] : copier.copies)
        if (dynamic_cast<const Component*>(from)) copier.CopyObject(*from, *to);
    return copy;
}

// What is put below something that has ended never wakes, takes in nothing that lives, and goes with it.
void ObjectBuilder::EndUnborn(Object& tree)
{
    tree.ended = true;
    for (Object* child : tree.children) EndUnborn(*child);
}

Object& ObjectBuilder::Place(std::unique_ptr<Object> tree, std::string name, Object* parent)
{
    Object* object = tree.release();
    object->name = std::move(name);
    if (!object->parent) // else the caller has chosen another place
        object->Attach(parent, parent ? parent->scene : scenes::Active());
    object->MarkMoved();
    if (object->parent && object->parent->ended)
        EndUnborn(*object);
    else
        object->UpdateActive();
    return *object;
}

Object& Instantiate(const Object& original, Object* parent, const std::function<void(Object&)>& prepare)
{
    if (parent && parent->IsChildOf(original)) // its copies would make copies without end
        throw std::invalid_argument(fmt::format("{} can't be copied into itself", original.Path()));
    auto copy = ObjectBuilder::Copy(original);
    copy->name = original.name + "(Clone)";
    if (prepare) prepare(*copy);
    std::string name = copy->name;
    return ObjectBuilder::Place(std::move(copy), name, parent);
}

Object& Instantiate(const Object& original, Vector3 position, Quaternion rotation, Object* parent)
{
    return Instantiate(original, parent, [&](Object& copy) {
        // Not yet below its parent: the wanted place in the world is turned into a local one.
        copy.SetLocalPosition(parent ? parent->ToLocal(position) : position);
        copy.SetLocalRotation(parent ? glm::inverse(parent->Rotation()) * rotation : rotation);
    });
}

}
