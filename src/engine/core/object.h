// A scene object: a name, a place in the tree and in the world, and the components that give it behaviour.
//
// The same class serves templates: trees that stand in no scene, whose components can be read, written and called while
// no hook runs. Instantiate copies either.
#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"
#include "engine/core/moved_objects.h"
#include "engine/core/ref.h"
#include "engine/core/told_field.h"

#include <climits>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class Object;

// The objects that came with a scene file, and those that were made there since; see scene.h.
class Scene
{
public:
    explicit Scene(std::string name) : name(std::move(name)) {}
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    const std::string name;
    const std::vector<Object*>& Roots() const { return roots; }

private:
    friend class Object;
    friend class ObjectBuilder;
    friend class Runtime;
    std::vector<Object*> roots; // owned
};

// Takes effect at the end of the frame; the running step finishes on live memory.
void Destroy(Object* object);
void Destroy(Component* component);
void DestroyLater(Object* object, float seconds); // game time
// The object and its tree live through scene loads, outside the list of loaded scenes.
void KeepAcrossScenes(Object& object);

class Object final : public Tracked
{
    SCENE_CLASS(Object)

public:
    Object();
    ~Object() override;

    std::string name;
    std::string tag;
    ToldField<int, Object> layer{*this, 0}; // see layers.h

    bool HasTag(std::string_view other) const { return tag == other; }
    // "/Street/Lamp", for messages.
    std::string Path() const;

    // The object's own switch; it is active where the switches of all its parents are on too.
    bool IsSwitchedOn() const { return switchedOn; }
    bool IsActive() const { return active; }
    bool HasEnded() const { return ended; } // its destruction hooks have run, or run just now
    void SetActive(bool on);

    // The tree.
    Object* Parent() const { return parent; }
    // With keepWorldPlace the object stays where it is in the world, else it keeps its local place.
    void SetParent(Object* newParent, bool keepWorldPlace = true);
    const std::vector<Object*>& Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    Object& Root();
    bool IsChildOf(const Object& other) const; // also true for the object itself
    // "Panel/Title", "../Line", "." or, from the roots of its scene, "/HUD/Title". None where nothing stands there.
    Object* Find(std::string_view path);
    // The scene it lives in; none for a template.
    engine::Scene* Scene() const { return scene; }

    // Components.
    template <class T>
    T& Add();
    Component* Add(const ClassInfo& component);
    template <class T>
    T* Get() const;
    template <class T>
    std::vector<T*> GetAll() const;
    // The object itself first, then its descendants, depth first.
    template <class T>
    T* GetInChildren(bool inactiveToo = false) const;
    template <class T>
    std::vector<T*> GetAllInChildren(bool inactiveToo = false) const;
    // The object itself first, then its parents.
    template <class T>
    T* GetInParents() const;
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    // The place in the parent's space, and in the world.
    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalScale() const { return localScale; }
    Vector3 LocalAngles() const { return ToEuler(localRotation); }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);
    void SetLocalAngles(Vector3 degrees) { SetLocalRotation(FromEuler(degrees)); }

    Vector3 Position() const { return Vector3(WorldMatrix()[3]); }
    Quaternion Rotation() const;
    Vector3 Scale() const; // as far as turned parents allow
    Vector3 Angles() const { return ToEuler(Rotation()); }
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetAngles(Vector3 degrees) { SetRotation(FromEuler(degrees)); }
    void SetPlace(Vector3 position, Quaternion rotation);
    void SetPlace(Vector3 position, Vector3 degrees) { SetPlace(position, FromEuler(degrees)); }

    Vector3 Right() const { return Rotation() * engine::Right; }
    Vector3 Up() const { return Rotation() * engine::Up; }
    Vector3 Forward() const { return Rotation() * engine::Forward; }
    void LookAt(Vector3 point, Vector3 up = engine::Up);

    const Matrix4& WorldMatrix() const;
    Vector3 ToWorld(Vector3 localPoint) const { return Vector3(WorldMatrix() * Vector4(localPoint, 1)); }
    // Not a number where the object is scaled to nothing: no point lies in it.
    Vector3 ToLocal(Vector3 worldPoint) const;
    // Grows whenever the object has moved in the world since WorldMatrix was last asked for.
    unsigned Moves() const { return moves; }
    // From now on its moves come onto this list.
    void ListMoves(Mirror mirror) { mirrors |= 1 << static_cast<int>(mirror); }

    // For scene data: Object.Destroy.
    void Destroy();

private:
    friend class Component;
    friend class Runtime;
    friend class engine::Scene;
    friend class ObjectBuilder;
    friend class ToldField<int, Object>;
    friend void engine::Destroy(Object* object);
    friend void engine::KeepAcrossScenes(Object& object);

    void Attach(Object* newParent, engine::Scene* newScene, int index = -1);
    void Detach();
    void SetSceneOfTree(engine::Scene* newScene);
    void UpdateActive();
    void MarkMoved();
    void TellChange() { List(Mirror::Culling); } // of the layer
    void List(Mirror mirror);
    bool IsDying() const;
    void MoveToScene(engine::Scene& newScene); // as a root
    void AddToPlace(std::unique_ptr<Component> component);
    template <class F>
    bool Visit(bool inactiveToo, F&& visit) const;

    bool switchedOn = true;
    bool active = false;       // in a scene, and every switch above is on
    bool dying = false;        // to be destroyed, with all that is below it then
    bool ended = false;        // its destruction hooks have run
    mutable bool moved = true; // worldMatrix is stale
    uint8_t mirrors = 0;       // a bit for each whose list it comes onto
    mutable unsigned moves = 0;
    engine::Scene* scene = nullptr;
    Object* parent = nullptr;
    std::vector<Object*> children; // owned
    std::vector<std::unique_ptr<Component>> components;

    Vector3 localPosition{0};
    Quaternion localRotation{1, 0, 0, 0};
    Vector3 localScale{1};
    mutable Matrix4 worldMatrix{1};
};

// A new, empty object in the active scene, or below the parent.
Object& CreateObject(std::string name, Object* parent = nullptr);

// Copies an object or a template with everything below it; the copy is named after it with "(Clone)" and stands in the
// active scene or below the parent, which can't be a part of the original. `prepare` may change the copy before its
// creation hooks run.
Object& Instantiate(const Object& original, Object* parent = nullptr, const std::function<void(Object&)>& prepare = {});
Object& Instantiate(const Object& original, Vector3 position, Quaternion rotation, Object* parent = nullptr);
inline Object& Instantiate(const Object& original, Vector3 position, Vector3 degrees, Object* parent = nullptr)
{
    return Instantiate(original, position, FromEuler(degrees), parent);
}

// Searches the loaded scenes and the kept objects. In the creation hooks of a scene it finds all of that scene, also what
// has not been created yet.
Object* FindObject(std::string_view nameOrPath); // not what is switched off, unless a path leads there
Object* FindObjectWithTag(std::string_view tag);
template <class T>
T* FindComponent(bool inactiveToo = false);
template <class T>
std::vector<T*> FindComponents(bool inactiveToo = false);
std::vector<Object*> AllRoots();

// ------------------------------------------------------------------------------------------------------------------

template <class T>
T& Object::Add()
{
    static_assert(std::is_same_v<typename T::ThisClass, T>, "the class lacks its COMPONENT line");
    static_cast<void>(&detail::isRegistered<T>), static_cast<void>(&detail::isAddedByCode<T>);
    T* component = new T;
    AddToPlace(std::unique_ptr<Component>(component));
    return *component;
}

// A dynamic_cast whose answer is remembered for each class.
template <class T>
T* CastTo(Component* component)
{
    constexpr int Unknown = INT_MIN, Alien = INT_MIN + 1;
    static std::vector<int> offsets; // bytes from the component to its T, by the number of its class
    const auto number = static_cast<size_t>(component->Class().number);
    if (number >= offsets.size()) offsets.resize(number + 1, Unknown);
    char* address = reinterpret_cast<char*>(component);
    int& offset = offsets[number];
    if (offset == Unknown)
    {
        T* found = dynamic_cast<T*>(component);
        offset = found ? static_cast<int>(reinterpret_cast<const char*>(found) - address) : Alien;
    }
    return offset == Alien ? nullptr : reinterpret_cast<T*>(address + offset);
}

template <class T>
T* Object::Get() const
{
    for (const auto& component : components)
        if (T* found = CastTo<T>(component.get())) return found;
    return nullptr;
}

template <class T>
std::vector<T*> Object::GetAll() const
{
    std::vector<T*> found;
    for (const auto& component : components)
        if (T* one = CastTo<T>(component.get())) found.push_back(one);
    return found;
}

// Stops where visit answers true. An object that is switched off hides what stands below it.
template <class F>
bool Object::Visit(bool inactiveToo, F&& visit) const
{
    if (!inactiveToo && !switchedOn) return false;
    if (visit(*this)) return true;
    for (Object* child : children)
        if (child->Visit(inactiveToo, visit)) return true;
    return false;
}

template <class T>
T* Object::GetInChildren(bool inactiveToo) const
{
    T* found = nullptr;
    Visit(inactiveToo, [&](const Object& object) { return (found = object.Get<T>()) != nullptr; });
    return found;
}

template <class T>
std::vector<T*> Object::GetAllInChildren(bool inactiveToo) const
{
    std::vector<T*> found;
    Visit(inactiveToo, [&](const Object& object) {
        for (T* one : object.GetAll<T>()) found.push_back(one);
        return false;
    });
    return found;
}

template <class T>
T* Object::GetInParents() const
{
    for (const Object* object = this; object; object = object->parent)
        if (T* found = object->Get<T>()) return found;
    return nullptr;
}

template <class T>
T* Component::Get() const
{
    return owner->Get<T>();
}

namespace detail
{
// The only active component that takes part in a hook of each frame and is what the question asks for. None where there are
// several, or none so far.
Component* FindOnlyOne(Hook hook, bool (*isWanted)(Component*));
}

template <class T>
T* FindComponent(bool inactiveToo)
{
    if constexpr (requires { T::template OverriddenHooks<T>(); }) // a city has many objects to look through
        for (const Hook hook : {Hook::OnFrame, Hook::OnLateFrame, Hook::OnFixedStep})
            if (!inactiveToo && T::template OverriddenHooks<T>() & HookBit(hook))
            {
                auto isWanted = [](Component* component) { return CastTo<T>(component) != nullptr; };
                if (Component* only = detail::FindOnlyOne(hook, isWanted)) return CastTo<T>(only);
                break;
            }
    for (Object* root : AllRoots())
        if (T* found = root->GetInChildren<T>(inactiveToo)) return found;
    return nullptr;
}

template <class T>
std::vector<T*> FindComponents(bool inactiveToo)
{
    std::vector<T*> found;
    for (Object* root : AllRoots())
        for (T* one : root->GetAllInChildren<T>(inactiveToo)) found.push_back(one);
    return found;
}

}
