/*
 * Parses JSON, comments allowed, into a value or into none with the reason; syntax errors arrive
 * as exceptions, while the depth is checked on the finished value.
 */
#include "engine/net/untrusted_json.h"

#include "engine/core/json_nesting.h"

std::optional<nlohmann::json> engine::net::ParseUntrustedJson(std::string_view text, std::string* problem)
try
{
    auto json = nlohmann::json::parse(text, nullptr, true, true);
    if (detail::FitsInto(json, detail::JsonLevels)) return json;
    if (problem) *problem = "it nests too deep";
    return std::nullopt;
}
catch (const nlohmann::json::exception& error) // a number out of range is no parse_error
{
    if (problem) *problem = error.what();
    return std::nullopt;
}
