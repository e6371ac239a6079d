// The language and country that the device is set to.
#pragma once

#include <string>
#include <string_view>

namespace engine::locale
{

const std::string& Code(); // "de_DE"
std::string Language();    // its English name: "German"
bool IsKnown();            // else both are a guess

// Takes a code or the name of a language. False, and nothing changes, for one that is not known.
bool Set(std::string_view codeOrLanguage);

}
