// References that read as none once their target is gone. Using one that is none throws, so that a mistake in a scene costs
// one hook and not the game.
#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

namespace engine
{

class ClassInfo;

namespace detail
{
[[noreturn]] void ThrowMissing(const char* user); // the function that names the type
}

// Anything that a Ref can point to: scene objects, components, assets. Main thread only.
class Tracked
{
public:
    Tracked() = default;
    virtual ~Tracked();
    // What scene data may set and call; see class_info.h.
    virtual const ClassInfo& Class() const = 0;
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;

    // Whether any Ref still points here.
    bool IsReferenced() const;
    // From now on all Refs that point here read as none.
    void Forget();

private:
    template <class T>
    friend class Ref;

    // Outlives the target for as long as there are references to it.
    struct Life
    {
        int references = 0;
        bool alive = true;
    };
    Life* Watch();

    Life* life = nullptr;
};

// Points to a scene object, a component or an asset, and reads as none once that is destroyed. Keep these, not
// plain pointers, across frames.
template <class T>
class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* to) : target(to), life(to ? static_cast<Tracked*>(to)->Watch() : nullptr) { Hold(); }
    Ref(T& to) : Ref(&to) {}
    Ref(const Ref& other) : target(other.target), life(other.life) { Hold(); }
    Ref(Ref&& other) noexcept : target(std::exchange(other.target, nullptr)), life(std::exchange(other.life, nullptr))
    {
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}
    ~Ref() { Release(); }

    Ref& operator=(Ref other) noexcept
    {
        std::swap(target, other.target);
        std::swap(life, other.life);
        return *this;
    }

    T* Get() const { return life && life->alive ? target : nullptr; }
    T* operator->() const
    {
        T* present = Get();
        if (!present) [[unlikely]]
            detail::ThrowMissing(__PRETTY_FUNCTION__);
        return present;
    }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return Get() != nullptr; }
    operator T*() const { return Get(); }

private:
    void Hold()
    {
        if (life) ++life->references;
    }
    void Release()
    {
        if (life && --life->references == 0 && !life->alive) delete life;
    }

    T* target = nullptr;
    Tracked::Life* life = nullptr;
};

template <class T, class U>
bool operator==(const Ref<T>& a, const Ref<U>& b)
{
    return a.Get() == b.Get();
}
template <class T>
bool operator==(const Ref<T>& a, std::nullptr_t)
{
    return !a.Get();
}
template <class T, class U>
requires std::is_convertible_v<U*, const Tracked*>
bool operator==(const Ref<T>& a, U* b) { return a.Get() == b; }

}
