// Lies over the whole screen: behind a dialog, or as an advert. Until it has gone, keys that belong to no element, such as the
// way back, mean nothing to the screens behind it.
#pragma once

#include "engine/ui/canvas.h"

#include <vector>

namespace engine
{

class Backdrop : public Component
{
    COMPONENT(Backdrop)

public:
    static bool IsUp();
    static bool IsIn(const Canvas& canvas); // one that shows

private:
    void OnEnable() override { shown.emplace_back(this); }
    void OnDisable() override { std::erase(shown, this); }

    static inline std::vector<Ref<Backdrop>> shown;
};

}
