// What nearly every file uses and never changes.
#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <sstream>
#include <string>
#include <string_view>
#include <thread>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include <fmt/format.h>
#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>
#include <nlohmann/json_fwd.hpp>

// The game's folders use the names of the engine and the framework as they are. A name that both have is declared here: then the
// compiler refuses it wherever it isn't written in full, and not only where both headers are read.
namespace engine
{
class Group;
}
namespace framework
{
enum class Group;
}
using namespace engine;
using namespace framework;
