#include "engine/core/enum_names.h"

#include <algorithm>
#include <cctype>

namespace engine::detail
{

MemberNames ReadMemberNames(std::string_view text)
{
    MemberNames names;
    text.remove_prefix(text.rfind(" = ") + 3);
    for (std::string_view& name : names)
    {
        const size_t end = std::min(text.find(','), text.size());
        const std::string_view value = text.substr(0, end);
        const std::string_view member = value.substr(value.find_last_of(":)") + 1);
        if (!std::isdigit(member[0])) name = member; // else no member has it: "(Gear)1"
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return names;
}

std::optional<int> FindMember(const MemberNames& names, std::string_view name)
{
    const auto found = std::ranges::find(names, name);
    return name.empty() || found == names.end() ? std::nullopt : std::optional(static_cast<int>(found - names.begin()));
}

}
