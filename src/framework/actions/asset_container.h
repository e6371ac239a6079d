// An entry in a list of actions or of conditions: one of its own, or an asset that several lists share.
//
//     "ActionReferences": [ { "type": "GameActionWinStar", "StarNumber": 2 }, "Actions/Cheer" ]
#pragma once

#include "engine/core/field_types.h"

namespace framework
{

template <class T>
struct AssetContainer
{
    Embedded<T> Own;
    Ref<T> AssetObjectReference; // the shared one

    // None where the authored data had a mistake.
    T* AssetObject() const { return Own ? Own.Get() : AssetObjectReference.Get(); }
};

}

template <class T>
struct engine::FieldTraits<framework::AssetContainer<T>>
{
    using Container = framework::AssetContainer<T>;
    static void Read(FieldReader& reader, Container& container)
    {
        if (detail::TextIn(reader))
            reader.Read(reader.Value(), container.AssetObjectReference);
        else
            reader.Read(reader.Value(), container.Own);
    }
    static void Copy(FieldCopier& copier, const Container& from, Container& to)
    {
        to.AssetObjectReference = from.AssetObjectReference;
        FieldTraits<Embedded<T>>::Copy(copier, from.Own, to.Own);
    }
    static std::string Name() { return FieldTraits<Embedded<T>>::Name() + " or an asset"; }
    static std::string Write(const Container&) { return "null"; }
};
