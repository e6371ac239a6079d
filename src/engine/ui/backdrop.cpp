#include "engine/ui/backdrop.h"

#include "engine/core/field_types.h"

namespace engine
{

SCENE_FIELDS(Backdrop)

bool Backdrop::IsUp()
{
    std::erase(shown, nullptr);
    return !shown.empty();
}

bool Backdrop::IsIn(const Canvas& canvas)
{
    return std::ranges::any_of(shown, [&](const auto& one) { return one && Canvas::Of(one->Owner()) == &canvas; });
}

}
