/*
 * Finds an installed font for a letter and a weight, and tells how much to thicken its strokes.
 * FaceFor tries the family's own names, then fallbacks that begin with the letter's script, and
 * keeps the answer in faces, so the names must be set before the first lookup. HeavierFor later
 * tells own fonts from fallbacks by the same name list.
 */
#include "engine/ui/text/typeface.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/ui/text/font_face.h"

#include <unicode/uscript.h>

namespace engine
{

SCENE_FIELDS(Typeface, regular, bold, heavier, heavierBold, heavierOthers)

Typeface& Typeface::Default()
{
    // Has no names, so each letter goes straight to the fallbacks.
    static Typeface plain;
    Typeface* chosen = resources::Load<Typeface>("UI/Fonts/Body");
    return chosen ? *chosen : plain;
}

namespace
{
// Where to look for letters that the chosen fonts lack: first in the font for their script.
std::vector<std::string> FallbacksFor(char32_t letter, bool bold)
{
    const std::string weight = bold ? "-Bold" : "-Regular";
    UErrorCode error = U_ZERO_ERROR;
    const char* name = uscript_getName(uscript_getScript(static_cast<UChar32>(letter), &error));
    std::string script = name ? name : "";
    // Font names have no underscores: Old_Italic gives NotoSansOldItalic-Regular.
    std::erase(script, '_');
    return {"NotoSans" + script + weight,
            "NotoSans" + script + "-Regular",
            "NotoSans" + weight,
            "NotoSansCJK" + weight,
            "DroidSansFallbackFull",
            "DroidSansFallback",
            "wqy-microhei",
            bold ? "NanumSquareRoundB" : "NanumSquareRoundR",
            "NotoSansSymbols" + weight,
            "NotoSansSymbols2-Regular",
            "NotoSansMath-Regular",
            "DejaVuSans" + std::string(bold ? "-Bold" : "")};
}
}

FontFace& Typeface::FaceFor(char32_t letter, bool isBold) const
{
    // A reference into the map, so assigning to it below stores the answer. It stays null if the
    // search throws, and the next call searches again.
    FontFace*& known = faces[{letter, isBold}];
    if (known) return *known;
    std::vector<std::string> names = Names(isBold);
    const std::vector<std::string> others = FallbacksFor(letter, isBold);
    names.insert(names.end(), others.begin(), others.end());
    FontFace* any = nullptr;
    for (const std::string& name : names)
        if (FontFace* face = FontFace::Find(name))
        {
            // Stands in, and is remembered too, when no font has the letter.
            if (!any) any = face;
            if (face->Has(letter)) return *(known = face);
        }
    if (!any) throw std::runtime_error("no font is installed; setup.sh lists what the game needs");
    return *(known = any);
}

float Typeface::HeavierFor(const FontFace& face, bool isBold) const
{
    constexpr float MadeBold = 0.06f; // the strokes of a font that has no bold letters
    for (const std::string& name : Names(isBold))
        if (FontFace::Find(name) == &face) return isBold ? heavierBold : heavier;
    // With heavierOthers at 0.02, a bold letter from a fallback that is not bold gets 0.02 + 0.06
    // = 0.08 ems.
    return heavierOthers + (isBold && !face.IsBold() ? MadeBold : 0);
}

}
