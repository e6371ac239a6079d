// SHA-256, by which the game knows a file before it has come.
#pragma once

#include <string>
#include <string_view>

std::string Sha256(std::string_view bytes); // 64 hexadecimal digits
