// A family of letters, put together from the fonts of the system: UI/Fonts/NAME.asset.json names them in
// order of preference. Letters that none of them has come from the font for their script.
#pragma once

#include "engine/core/assets.h"

#include <string>
#include <vector>

namespace engine
{

class Typeface : public DataAsset
{
    SCENE_CLASS(Typeface)

public:
    std::vector<std::string> regular, bold; // file names without an ending: "NotoSans-Bold"
    float heavier = 0;                      // strokes are this much thicker, in ems

    static Typeface& Default(); // UI/Fonts/Body
};

}
