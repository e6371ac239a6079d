/*
 * Keeps the tree of objects, their components and their places in the world. Changes to the tree
 * go through Detach and Attach, which only rewire pointers; SetParent then calls MarkMoved and
 * UpdateActive to bring places and hooks up to date. Places are lazy: a setter marks the object
 * and all below it as moved, and WorldMatrix computes the matrix when it is next asked for.
 * Objects own their children and scenes own their roots, so deleting a root deletes its whole
 * tree.
 */
#include "engine/core/object.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/runtime.h"

#include <algorithm>

namespace engine
{

SCENE_FIELDS(Object, name, tag)
SCENE_OPERATIONS(Object, SetActive, Destroy)

namespace
{
// A panel that is about to open has no extent yet: what lies in it lies in its middle.
Vector3 Divided(Vector3 size, Vector3 by)
{
    for (int i = 0; i < 3; ++i) size[i] = by[i] == 0 ? 0 : size[i] / by[i];
    return size;
}

// Takes a world point into the parent's space: the recursion starts at the root and undoes move,
// turn and scale at each level on the way down. Below a root at x 10 with scale 2, x 14 becomes
// (14 - 10) / 2 = 2. The conjugate undoes a turn only while rotations have length 1.
Vector3 PlaceBelow(const Object* parent, Vector3 point)
{
    if (!parent) return point;
    const Vector3 way = PlaceBelow(parent->Parent(), point) - parent->LocalPosition();
    return Divided(glm::conjugate(parent->LocalRotation()) * way, parent->LocalScale());
}
}

Scene::~Scene()
{
    for (Object* root : roots) delete root;
}

Object::Object() = default;

Object::~Object()
{
    for (Object* child : children)
    {
        // Cleared first, so that nothing in the child's destruction can reach this half-destroyed
        // parent.
        child->parent = nullptr;
        delete child;
    }
}

std::string Object::Path() const
{
    if (!parent && name.empty()) return ""; // what stands for the scene while it is being read
    return (parent ? parent->Path() : "") + "/" + name;
}

// ---- switches

void Object::SetActive(bool on)
{
    if (switchedOn == on) return;
    switchedOn = on;
    // A template only remembers the switch.
    if (scene) UpdateActive();
}

// Hooks may change the tree while this walks it: nothing is deleted before the end of the frame, so the lists are copied
// and the plain pointers stay good.
void Object::UpdateActive()
{
    bool now = scene && switchedOn && !ended && (!parent || parent->active);
    if (now != active)
    {
        active = now;
        // Goes by index because a hook may add components and move the vector's storage. If a hook
        // flips the object back, the nested call has dealt with the components and this loop
        // stops.
        for (size_t i = 0; i < components.size() && active == now; ++i)
        {
            Component& component = *components[i];
            if (now) component.Create();
            if (!now) component.StopRoutines();
            component.UpdateRunning();
        }
    }
    for (Object* child : std::vector<Object*>(children))
        if (child->parent == this) child->UpdateActive();
}

// ---- the tree

void Object::SetParent(Object* newParent, bool keepWorldPlace)
{
    if (newParent == parent || ended) return;
    // IsChildOf is also true for the object itself. A loop in the tree would keep every walk up
    // the parents from ending.
    if (newParent && (newParent->ended || newParent->IsChildOf(*this)))
        return log::Error("{} can't become a child of {}, which {}", Path(), newParent->Path(),
                          newParent->ended ? "is about to go" : "stands below it");
    // Read before Detach, since all three are worked out through the old parent.
    Vector3 position = Position(), scale = Scale();
    Quaternion rotation = Rotation();
    engine::Scene* newScene = newParent ? newParent->scene : scene;
    Detach();
    Attach(newParent, newScene);
    if (keepWorldPlace)
    {
        SetPlace(position, rotation);
        localScale = newParent ? Divided(scale, newParent->Scale()) : scale;
    }
    // Needed without keepWorldPlace, where no setter has marked the object although its parent
    // differs.
    MarkMoved();
    UpdateActive();
}

// A negative index appends. The root of a template has neither parent nor scene and so stands in
// no list.
void Object::Attach(Object* newParent, engine::Scene* newScene, int index)
{
    parent = newParent;
    auto* siblings = parent ? &parent->children : newScene ? &newScene->roots : nullptr;
    if (siblings) siblings->insert(index < 0 ? siblings->end() : siblings->begin() + index, this);
    SetSceneOfTree(newScene);
}

void Object::Detach()
{
    if (parent)
        std::erase(parent->children, this);
    else if (scene)
        std::erase(scene->roots, this);
    // The scene pointer stays until Attach replaces it, so a Detach must be followed by an Attach.
    parent = nullptr;
}

void Object::SetSceneOfTree(engine::Scene* newScene)
{
    scene = newScene;
    for (Object* child : children) child->SetSceneOfTree(newScene);
}

int Object::SiblingIndex() const
{
    // Needs a parent or a scene.
    auto& siblings = parent ? parent->children : scene->roots;
    return static_cast<int>(std::ranges::find(siblings, this) - siblings.begin());
}

void Object::SetSiblingIndex(int index)
{
    if (ended) return;
    auto& siblings = parent ? parent->children : scene->roots;
    std::erase(siblings, this);
    // Clamped after the erase, when the size is the last place to insert at: in A, B, C, moving A
    // to 2 or to 9 gives B, C, A.
    siblings.insert(siblings.begin() + Clamp<int>(index, 0, static_cast<int>(siblings.size())), this);
}

Object& Object::Root()
{
    Object* top = this;
    while (top->parent) top = top->parent;
    return *top;
}

bool Object::IsChildOf(const Object& other) const
{
    for (const Object* object = this; object; object = object->parent)
        if (object == &other) return true;
    return false;
}

// Walks one step of the path at a time; among siblings of the same name the first wins, switched
// off or not. For "/HUD/Title" it looks for HUD among the roots and then for Title among HUD's
// children. An empty path gives the object itself, a lone "/" nothing.
Object* Object::Find(std::string_view path)
{
    Object* at = this;
    bool fromRoots = path.starts_with('/');
    if (fromRoots) path.remove_prefix(1);
    while (!path.empty())
    {
        size_t end = std::min(path.find('/'), path.size());
        std::string_view step = path.substr(0, end);
        path.remove_prefix(std::min(end + 1, path.size()));
        const std::vector<Object*>* among = &at->children;
        std::vector<Object*> top;
        if (std::exchange(fromRoots, false))
        {
            if (!scene) top = {&Root()}; // in a template
            among = scene ? &scene->roots : &top;
        }
        else if (step == "." || step.empty())
            continue;
        else if (step == "..")
        {
            at = at->parent;
            if (!at) return nullptr;
            continue;
        }
        auto found = std::ranges::find_if(*among, [&](Object* o) { return o->name == step; });
        if (found == among->end()) return nullptr;
        at = *found;
    }
    return fromRoots ? nullptr : at;
}

// ---- components

Component* Object::Add(const ClassInfo& info)
{
    std::unique_ptr<Tracked> made = info.create ? info.create() : nullptr;
    auto* component = dynamic_cast<Component*>(made.get());
    if (!component)
    {
        log::Error("{}: {} is not a component that can be added", Path(), info.name);
        return nullptr;
    }
    // Released only after the cast has succeeded; until then `made` deletes what isn't a
    // component.
    made.release();
    AddToPlace(std::unique_ptr<Component>(component));
    return component;
}

void Object::AddToPlace(std::unique_ptr<Component> added)
{
    Component& component = *added;
    component.owner = this;
    components.push_back(std::move(added));
    // On an inactive object the component waits for UpdateActive to create it.
    if (!active || ended) return;
    component.Create();
    component.UpdateRunning();
}

// ---- place

void Object::MarkMoved()
{
    // Holds because WorldMatrix clears the parents' marks before the child's own. It also means
    // that an object is listed for its moves just once until its matrix is asked for, so whoever
    // empties a list must ask for it to hear of the next move.
    if (moved) return; // then everything below is marked too
    moved = true;
    ++moves;
    List(Mirror::Physics);
    List(Mirror::Culling);
    for (Object* child : children) child->MarkMoved();
}

void Object::List(Mirror mirror)
{
    if (scene && mirrors & 1 << static_cast<int>(mirror)) MovedObjects::For(mirror).push_back(this);
}

const Matrix4& Object::WorldMatrix() const
{
    if (moved)
    {
        const Matrix4 local = PlaceOf(localPosition, localRotation, localScale);
        worldMatrix = parent ? parent->WorldMatrix() * local : local;
        moved = false;
    }
    return worldMatrix;
}

void Object::SetLocalPosition(Vector3 position)
{
    localPosition = position;
    MarkMoved();
}
void Object::SetLocalRotation(Quaternion rotation)
{
    localRotation = rotation;
    MarkMoved();
}
void Object::SetLocalScale(Vector3 scale)
{
    localScale = scale;
    MarkMoved();
}

Quaternion Object::Rotation() const { return parent ? parent->Rotation() * localRotation : localRotation; }

// Multiplies axis by axis and ignores turns: a child turned by 90 degrees about y below a parent
// of scale (2, 1, 1) still reports 2 for x, though its z is what gets stretched.
Vector3 Object::Scale() const { return parent ? parent->Scale() * localScale : localScale; }

void Object::SetPosition(Vector3 position) { SetLocalPosition(PlaceBelow(parent, position)); }

void Object::SetRotation(Quaternion rotation)
{
    // Normalized so that rounding doesn't pile up and PlaceBelow can rely on the conjugate.
    SetLocalRotation(parent ? glm::normalize(glm::inverse(parent->Rotation()) * rotation) : rotation);
}

void Object::SetPlace(Vector3 position, Quaternion rotation)
{
    SetRotation(rotation);
    SetPosition(position);
}

// A point at the object's own position gives no direction, and the world rotation becomes the
// identity.
void Object::LookAt(Vector3 point, Vector3 up) { SetRotation(LookRotation(point - Position(), up)); }

Vector3 Object::ToLocal(Vector3 worldPoint) const
{
    return Vector3(glm::inverse(WorldMatrix()) * Vector4(worldPoint, 1));
}

// Asked of the parents anew each time: an object that leaves a dying tree lives on.
bool Object::IsDying() const { return dying || (parent && parent->IsDying()); }

void Object::MoveToScene(engine::Scene& newScene)
{
    if (scene == &newScene || ended) return;
    // Leaves the parent with its world place kept and becomes a root of the old scene, from which
    // Detach then takes it.
    if (parent) SetParent(nullptr);
    Detach();
    Attach(nullptr, &newScene);
}

void Object::Destroy() { engine::Destroy(this); }

}
