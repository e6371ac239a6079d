/*
 * Finds font files of the system, opens each for FreeType, which draws, and for HarfBuzz, which
 * shapes, and keeps drawn glyphs in texture atlases. Find hands out one shared face for a name.
 * Rasterize looks for a glyph under its atlas, number and look, and on a miss lets Draw make the
 * bitmap and adds it to the atlas. When an atlas changes its generation, the glyphs remembered for
 * it are dropped first.
 */
#include "engine/ui/text/font_face.h"

#include "engine/core/log.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb-ot.h>

namespace engine
{

namespace
{

FT_Library Library()
{
    // Made at the first call and shared by all faces. If it throws, the next call tries again.
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) throw std::runtime_error("no letters can be drawn: FreeType does not start");
        return made;
    }();
    return library;
}

// FreeType counts in 64ths of a pixel: 1.5 becomes 96.
FT_Fixed ToFixed(float pixels) { return static_cast<FT_Fixed>(std::round(pixels * 64)); }

// All font files of the system, by name.
std::map<std::string, std::string, std::less<>> FindFonts()
{
    std::map<std::string, std::string, std::less<>> fonts;
    const char* home = std::getenv("HOME");
    const std::string own = home ? home : "";
    // Later folders win: a font of the user replaces one of the system with the same file name.
    for (const std::string& folder : {std::string("/usr/share/fonts"), std::string("/usr/local/share/fonts"),
                                      own + "/.local/share/fonts", own + "/.fonts"})
    {
        using Files = std::filesystem::recursive_directory_iterator;
        std::error_code error; // what can't be read is left out
        for (Files file(folder, std::filesystem::directory_options::skip_permission_denied, error), end; file != end;
             file.increment(error))
            if (const auto ending = file->path().extension(); ending == ".ttf" || ending == ".otf" || ending == ".ttc")
                fonts[file->path().stem().string()] = file->path().string();
    }
    return fonts;
}

// A box blur three times comes close to a Gaussian one.
void Blur(std::vector<uint8_t>& pixels, int width, int height, int reach)
{
    std::vector<uint8_t> line;
    auto average = [&](size_t start, size_t step, int length) {
        line.resize(length);
        int sum = 0;
        // A sliding sum over 2 * reach + 1 pixels, so the cost does not grow with the reach. What
        // lies beyond the ends counts as 0: with reach 1, the row 0 0 90 0 0 becomes 0 30 30 30 0.
        // The results wait in line, because the sum still needs the old pixels.
        for (int i = -reach; i < length + reach; ++i)
        {
            if (i + reach < length) sum += pixels[start + (i + reach) * step];
            if (i - reach - 1 >= 0) sum -= pixels[start + (i - reach - 1) * step];
            if (i >= 0 && i < length) line[i] = static_cast<uint8_t>(sum / (2 * reach + 1));
        }
        for (int i = 0; i < length; ++i) pixels[start + i * step] = line[i];
    };
    for (int pass = 0; pass < 3; ++pass)
    {
        for (int y = 0; y < height; ++y) average(static_cast<size_t>(y) * width, 1, width);
        for (int x = 0; x < width; ++x) average(x, width, height);
    }
}

}

FontFace* FontFace::Find(std::string_view name)
{
    static const auto files = FindFonts();
    static std::map<std::string, std::unique_ptr<FontFace>, std::less<>> faces;
    if (auto found = faces.find(name); found != faces.end()) return found->second.get();
    // The entry is made before the file is opened, so a name that is missing or fails to load
    // stays as null and is neither tried nor logged again.
    auto& face = faces[std::string(name)];
    if (auto file = files.find(name); file != files.end()) try
        {
            face = std::make_unique<FontFace>(file->second);
        }
        catch (const std::exception& error)
        {
            log::Error("{}", error.what());
        }
    return face.get();
}

FontFace::FontFace(const std::string& file)
{
    if (FT_New_Face(Library(), file.c_str(), 0, &face)) throw std::runtime_error(file + " is no font");
    hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
    hb_face_t* shapes = hb_face_create(blob, 0);
    shaper = hb_font_create(shapes);
    // The font holds its own reference to the face, and the face one to the blob, so these two
    // calls give back just the references taken here.
    hb_face_destroy(shapes);
    hb_blob_destroy(blob);
}

FontFace::~FontFace()
{
    hb_font_destroy(shaper);
    FT_Done_Face(face);
}

bool FontFace::Has(char32_t letter) const { return FT_Get_Char_Index(face, letter) != 0; }
float FontFace::UnitsPerEm() const { return face->units_per_EM; }

// Some fonts ask for twice the height, for marks upon marks that no text of a game has.
float FontFace::Ascent() const { return std::min(face->ascender / UnitsPerEm(), 1.1f); }
// FreeType gives the descender as a negative number; here it is a positive depth.
float FontFace::Descent() const { return std::min(-face->descender / UnitsPerEm(), 0.42f); }

bool FontFace::IsBold() const { return face->style_flags & FT_STYLE_FLAG_BOLD; }

// Gives white pixels with the glyph's coverage as alpha, and in lowerLeft where the bitmap's lower
// left corner lies from the origin on the baseline. An empty bitmap means a failure or a glyph
// with nothing to see; after a failure lowerLeft is not set.
Bitmap FontFace::Draw(uint32_t glyph, const Look& look, Vector2& lowerLeft) const
{
    FT_Set_Char_Size(face, 0, ToFixed(look.size), 72, 72);
    FT_Glyph outline = nullptr;
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) || FT_Get_Glyph(face->glyph, &outline))
        return {};
    if (look.growth > 0)
    {
        FT_Stroker stroker;
        FT_Stroker_New(Library(), &stroker);
        FT_Stroker_Set(stroker, ToFixed(look.growth), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Replaces the outline by its outer border and frees the old one, so the glyph grows but
        // stays filled.
        FT_Glyph_StrokeBorder(&outline, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    FT_Vector origin{ToFixed(look.shift), 0};
    // On success the bitmap takes the place of the outline, which is freed. On failure the outline
    // is still held here and has to be released.
    if (FT_Glyph_To_Bitmap(&outline, FT_RENDER_MODE_NORMAL, &origin, true))
    {
        FT_Done_Glyph(outline);
        return {};
    }
    auto* drawn = reinterpret_cast<FT_BitmapGlyph>(outline);
    // Each of the three blur passes spreads by reach, so the margin is three times that: a blur of
    // 7 gives reach 3 and margin 9.
    const int reach = static_cast<int>(std::ceil(look.blur / 3)), margin = reach * 3;
    const int width = static_cast<int>(drawn->bitmap.width), height = static_cast<int>(drawn->bitmap.rows);
    Bitmap result{width ? width + 2 * margin : 0, height ? height + 2 * margin : 0, {}};
    lowerLeft = {drawn->left - margin, drawn->top - height - margin};

    std::vector<uint8_t> opacity(static_cast<size_t>(result.width) * result.height);
    for (int y = 0; y < height; ++y)
        std::copy_n(drawn->bitmap.buffer + static_cast<ptrdiff_t>(y) * drawn->bitmap.pitch, width,
                    opacity.data() + static_cast<size_t>(y + margin) * result.width + margin);
    FT_Done_Glyph(outline);
    if (reach > 0) Blur(opacity, result.width, result.height, reach);
    result.pixels.assign(opacity.size() * 4, 255);
    for (size_t i = 0; i < opacity.size(); ++i) result.pixels[i * 4 + 3] = opacity[i];
    return result;
}

const FontFace::Glyph& FontFace::Rasterize(uint32_t glyph, const Look& look, TextureAtlas& atlas)
{
    // A new generation makes the remembered regions worthless, so they go before the lookup.
    // Glyphs in other atlases stay.
    if (unsigned& known = generations[&atlas]; known != atlas.Generation())
    {
        std::erase_if(glyphs, [&](const auto& entry) { return entry.first.atlas == &atlas; });
        known = atlas.Generation();
    }
    auto [entry, isNew] = glyphs.try_emplace({&atlas, glyph, look});
    Glyph& made = entry->second;
    if (!isNew) return made;
    Vector2 lowerLeft;
    const Bitmap drawn = Draw(glyph, look, lowerLeft);
    // The entry stays without a page, so a space is not drawn again at each use.
    if (drawn.pixels.empty()) return made;
    made.region = atlas.Add(drawn);
    made.area = {lowerLeft.x, lowerLeft.y, static_cast<float>(drawn.width), static_cast<float>(drawn.height)};
    return made;
}

}
