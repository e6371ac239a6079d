/*
 * Packs bitmaps in rows on shared pages and returns the place of each as a Region. Add tries the
 * pages in order and opens a new one when none has room; White points into the spot that each
 * shared page gets first. A Region refers to a page's texture, so it holds only until Tidy empties
 * the atlas and raises the generation.
 */
#include "engine/ui/texture_atlas.h"

namespace engine
{

namespace
{
constexpr int PageSize = 1024;
constexpr int Gap = 2; // between neighbours, so that they do not blend
constexpr int WhiteSize = 4;

TextureAtlas::Region RegionOf(Texture& page, int x, int y, int width, int height)
{
    const auto across = static_cast<float>(page.width), down = static_cast<float>(page.height);
    return {&page, {x / across, y / down, width / across, height / down}};
}

TextureAtlas::Region Copy(const Bitmap& from, Texture& to, int x, int y)
{
    const size_t row = static_cast<size_t>(from.width) * 4;
    for (int i = 0; i < from.height; ++i)
        std::copy_n(from.pixels.data() + i * row, row,
                    to.pixels.data() + (static_cast<size_t>(y + i) * to.width + x) * 4);
    to.Changed();
    return RegionOf(to, x, y, from.width, from.height);
}
}

TextureAtlas& TextureAtlas::OfScreen()
{
    static TextureAtlas atlas(false);
    return atlas;
}
TextureAtlas& TextureAtlas::OfWorld()
{
    static TextureAtlas atlas(true);
    return atlas;
}

// The returned reference holds only until the next page is added, as the vector may move its
// pages. The textures stay where they are, so Regions survive that.
TextureAtlas::Page& TextureAtlas::AddPage(int width, int height, bool shared)
{
    Page& page = pages.emplace_back();
    page.shared = shared;
    page.texture = std::make_unique<Texture>();
    page.texture->width = width;
    page.texture->height = height;
    page.texture->pixels.resize(static_cast<size_t>(width) * height * 4);
    page.texture->repeat = false;
    page.texture->mipmaps = mipmaps;
    return page;
}

TextureAtlas::Region TextureAtlas::Add(const Bitmap& picture)
{
    const auto& [width, height, pixels] = picture;
    // A side of 512 still shares a page, 513 does not. Whatever passes here fits on a fresh page,
    // which is why the loop below ends.
    if (width > PageSize / 2 || height > PageSize / 2)
        return Copy(picture, *AddPage(width, height, false).texture, 0, 0);
    for (size_t i = 0;; ++i)
    {
        if (i == pages.size())
        {
            Page& fresh = AddPage(PageSize, PageSize, true);
            Copy({WhiteSize, WhiteSize, std::vector<uint8_t>(WhiteSize * WhiteSize * 4, 255)}, *fresh.texture, 0, 0);
            fresh.x = WhiteSize + Gap;
            fresh.height = WhiteSize;
        }
        Page& page = pages[i];
        if (!page.shared) continue;
        // The row is closed even if the picture turns out too tall for the next one; lower
        // pictures can still go there.
        if (page.x + width > PageSize)
        {
            page.shelf += page.height + Gap;
            page.height = page.x = 0;
        }
        if (page.shelf + height > PageSize) continue;
        // Nothing lies below the open row yet, so it can still grow with a taller picture.
        page.height = std::max(page.height, height);
        // On a fresh page x is 4 + 2 = 6: a picture 20 wide goes there, and the next one starts at
        // 28.
        return Copy(picture, *page.texture, std::exchange(page.x, page.x + width + Gap), page.shelf);
    }
}

// Leaves out the outermost pixels of the spot, so that blending at its edge still finds white. A
// page that is not shared gets the spot of the first shared one.
TextureAtlas::Region TextureAtlas::White(const Texture* page)
{
    for (Page& each : pages)
        if (each.shared && (!page || page == each.texture.get()))
            return RegionOf(*each.texture, 1, 1, WhiteSize - 2, WhiteSize - 2);
    if (page) return White(nullptr);
    Add({1, 1, {255, 255, 255, 255}});
    return White(nullptr);
}

void TextureAtlas::Tidy()
{
    // What came back at once is needed: emptying it again and again would draw everything anew in every frame.
    if (std::exchange(wasEmptied, false)) mostPages = std::max(FewPages, pages.size() * 2);
    // If 14 pages are back one call after emptying, the limit becomes 28.
    if (pages.size() <= mostPages) return;
    pages.clear();
    wasEmptied = true;
    ++generation;
}

}
