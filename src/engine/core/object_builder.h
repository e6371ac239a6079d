// Builds object trees from files and copies them. No hook runs while it works: the caller places the tree, and wakes it.
#pragma once

#include "engine/core/field_types.h"
#include "engine/core/object.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class ObjectBuilder
{
public:
    static bool ReadScene(Scene& scene); // from the file of its name
    // The tree is known before its references are bound, so that two templates may refer to each other.
    static void ReadTemplate(const std::filesystem::path& file, std::unique_ptr<Tracked>& tree);
    static std::unique_ptr<Object> Copy(const Object& original);
    // Names a tree, puts it below the parent or into the active scene, and wakes it.
    static Object& Place(std::unique_ptr<Object> tree, std::string name, Object* parent);

private:
    explicit ObjectBuilder(std::string source) : reader(std::move(source)) {}

    std::unique_ptr<Object> Build(const Json& json, Object* parent);
    bool TakeRoom(size_t parts); // false where there is none left
    static size_t PartsOf(const Object& tree);
    // What says more about an object or a component than its fields do; left as it is where the data has no such key.
    template <class T>
    void ReadKey(const Json& json, const char* key, T& value);
    void ReadPlace(const Json& json, Object& object);
    void AddParts(const Json& json, Object& object);
    void AddComponent(const Json& json, Object& object);
    void Override(const std::string& path, const Json& value, Object& object);
    void CheckNeeds(Object& object);
    static void EndUnborn(Object& tree);
    static std::unique_ptr<Object> CopyShape(const Object& original, FieldCopier& copier);

    FieldReader reader;
    std::optional<size_t> room; // for so many objects and components: a downloaded template could hold the game up
};

}
