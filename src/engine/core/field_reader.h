// Reads authored data into fields. What is wrong is logged with the file, the object and the field, and left as it was.
#pragma once

#include "engine/core/class_info.h"

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace engine
{

class Object;
using Json = nlohmann::json;

class FieldReader
{
public:
    explicit FieldReader(std::string file);

    void Read(const Json& json, void* value, const FieldType& type);
    template <class T>
    void Read(const Json& json, T& value)
    {
        Read(json, &value, FieldTypeOf<T>());
    }
    // The fields of a record, or of an object through its classes. `ignored` are keys that are no fields.
    void ReadRecord(const Json& json, void* record, const FieldList& fields);
    void ReadObject(const Json& json, Tracked& object, std::initializer_list<std::string_view> ignored = {});
    bool ReadField(const Json& json, Tracked& object, std::string_view name);

    // The value at hand.
    const Json& Value() const { return *value; }
    void Problem(const std::string& text) const;
    // There is no such thing: names the one that was probably meant.
    void Missing(std::string_view kind, std::string_view name, const std::vector<std::string>& known) const;
    void MissingField(std::string_view name, const std::vector<std::string>& known) const;
    // What is being read: "scenes/Street.scene.json: /Church: Bell.sound".
    std::string Place() const;

    // Sets a reference once all objects exist. `bind` answers false when the object has no component that fits.
    using Bind = bool (*)(void* reference, Object* target);
    void BindLater(void* reference, std::string path, Bind bind, std::string_view component = "",
                   bool mayBeElsewhere = false);
    void BindReferences();

    // For messages: what is being read.
    class Inside
    {
    public:
        Inside(FieldReader& reader, std::string_view part) : reader(reader) { reader.trail.push_back(part); }
        Inside(FieldReader& reader, size_t index) : reader(reader) { reader.trail.push_back(index); }
        ~Inside() { reader.trail.pop_back(); }

    private:
        FieldReader& reader;
    };

    Object* object = nullptr; // the one being read; relative paths start here
    Object* root = nullptr;   // of a template: "/" starts here

private:
    friend class ObjectBuilder;
    struct Pending
    {
        const void* field; // of a component; what is written into it later calls this off
        void* reference;
        std::string path;
        Bind bind;
        std::string component;
        bool mayBeElsewhere;
        Object* from;
        std::string trail;
    };
    std::string Trail() const;

    std::string source; // as authors know it: "scenes/Street.scene.json"
    const Json* value = nullptr;
    std::vector<std::variant<std::string_view, size_t>> trail;
    std::vector<Pending> pending;
    size_t objectBegins = 0;     // in pending
    const void* field = nullptr; // being read
};

namespace detail
{
// The value at hand, so that only few files need all that is known about JSON.
bool IsNull(const FieldReader& reader);
bool IsRecord(const FieldReader& reader);
const bool* BoolIn(const FieldReader& reader);
const std::string* TextIn(const FieldReader& reader);
std::optional<int64_t> WholeNumberIn(const FieldReader& reader);
std::optional<double> NumberIn(const FieldReader& reader);
std::optional<size_t> LengthOfList(const FieldReader& reader);
void ReadItem(FieldReader& reader, size_t index, void* value, const FieldType& type);
std::vector<std::pair<std::string, const Json*>> MembersOf(const FieldReader& reader);
bool ReadNumbers(FieldReader& reader, float* numbers, int count);
}

}
