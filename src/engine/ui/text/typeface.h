// Typeface: a font family with fallbacks. UI/Fonts/NAME.asset.json names fonts of the system in order of preference;
// letters that none of them has come from the font for their script.
#pragma once

#include "engine/core/assets.h"

#include <map>
#include <string>
#include <vector>

namespace engine
{

class FontFace;

class Typeface : public DataAsset
{
    SCENE_CLASS(Typeface)

public:
    std::vector<std::string> regular, bold; // file names without an ending: "NotoSans-Bold"
    float heavier = 0, heavierBold = 0;     // ems by which strokes are thicker than the font has them
    float heavierOthers = 0;                // the same for fonts that fill in, so that they look no thinner

    static Typeface& Default(); // UI/Fonts/Body
    FontFace& FaceFor(char32_t letter, bool isBold) const;
    float HeavierFor(const FontFace& face, bool isBold) const;

private:
    const std::vector<std::string>& Names(bool isBold) const { return isBold && !bold.empty() ? bold : regular; }

    mutable std::map<std::pair<char32_t, bool>, FontFace*> faces;
};

}
