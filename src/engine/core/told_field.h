// An observed property: a field that tells its owner when it is set, which then marks itself dirty. It reads like a plain
// value and is set as a whole.
#pragma once

#include "engine/core/class_info.h"

namespace engine
{

template <class T, class Owner>
class ToldField
{
public:
    using value_type = T;

    ToldField(Owner& owner, T value) : owner(owner), value(std::move(value)) {}
    ToldField& operator=(const ToldField& from) { return *this = from.value; }
    ToldField& operator=(T to)
    {
        if (value == to) return *this;
        value = std::move(to);
        owner.TellChange();
        return *this;
    }
    operator const T&() const { return value; }
    // Of a reference.
    const T& operator->() const { return value; }
    explicit operator bool() const requires requires(const T& reference) { reference.Get(); }
    {
        return value.Get();
    }

private:
    Owner& owner;
    T value;
};

// Data reads and writes the value in it.
template <class T, class Owner>
struct FieldTraits<ToldField<T, Owner>> : FieldTraits<T>
{
    static void Read(auto& reader, ToldField<T, Owner>& field)
    {
        T value = field;
        FieldTraits<T>::Read(reader, value);
        field = value;
    }
    static void Copy(auto& copier, const ToldField<T, Owner>& from, ToldField<T, Owner>& to)
    {
        T value = to;
        FieldTraits<T>::Copy(copier, from, value);
        to = value;
    }
};

}
