// Shows authors what the class registry knows: types and values in the notation of authored data.
#include "engine/core/field_types.h"
#include "engine/core/log.h"

#include <nlohmann/json.hpp>
#include <ranges>

namespace engine
{

std::string detail::WriteNumber(float number) { return fmt::format("{}", number); }

std::string detail::WriteText(std::string_view text) { return Json(text).dump(); }

std::string detail::WriteColor(const Color& color)
{
    auto byte = [](float part) { return std::lround(Clamp01(part) * 255); };
    std::string text = fmt::format("\"#{:02x}{:02x}{:02x}", byte(color.r), byte(color.g), byte(color.b));
    if (color.a < 1) text += fmt::format("{:02x}", byte(color.a));
    return text + "\"";
}

std::string detail::WriteRecord(const void* record, const FieldList& fields)
{
    std::vector<std::string> parts;
    for (const Field& field : fields)
        parts.push_back(WriteText(field.name) + ": " + field.type->write(field.address(const_cast<void*>(record))));
    return WriteList(parts, '{', '}');
}

std::string detail::WriteList(const std::vector<std::string>& parts, char open, char close)
{
    return fmt::format("{}{}{}", open, fmt::join(parts, ", "), close);
}

namespace
{
// What a new entry of the list would hold; empty where entries are no records.
std::string NewEntry(void* list, const FieldType& type)
{
    const log::Capture quiet; // or they are told that they are none
    FieldReader("").Read(Json::array({Json::object()}), list, type);
    const std::string written = type.write(list);
    return written.starts_with("[{") ? written.substr(1, written.size() - 2) : "";
}
}

// TownBell, a Bell
//   pause                0.5         number
//   sound                needed      AudioSource
//   strokes              []          list of Stroke
//                                    {"note": "", "at": 0}
//   Bell.Ring            takes a whole number
std::string ClassInfo::Describe() const
{
    std::vector<const ClassInfo*> line;
    for (const ClassInfo* info = this; info; info = info->Base()) line.push_back(info);
    const std::unique_ptr<Tracked> sample = create ? create() : nullptr; // an abstract class has no defaults
    std::string text = name, calls;
    for (const ClassInfo* info : line | std::views::drop(1)) text += ", a " + info->name;
    for (const ClassInfo* info : line)
    {
        for (const Field& field : info->fields ? *info->fields : FieldList())
        {
            const std::string value = field.isUnset ? "needed"
                                      : sample      ? field.type->write(field.address(info->cast(sample.get())))
                                                    : "";
            text += fmt::format("\n  {:24} {:12} {}", field.name, value, field.type->name());
            if (value != "[]") continue;
            const std::string entry = NewEntry(field.address(info->cast(sample.get())), *field.type);
            if (!entry.empty()) text += fmt::format("\n{:40}{}", "", entry);
        }
        for (const Operation& operation : info->operations)
            calls +=
                fmt::format("\n  {:24} takes {}", info->name + "." + operation.name, engine::Describe(operation.takes));
    }
    return text + calls + "\n";
}

}
