/*
 * Draws lists of triangles into a small picture and reads single pixels back, then feeds the
 * picture decoder with data it has to refuse. AddBox fills a list with vertices, indices and a
 * command, SubmitToScreen hands it over with its order, and Shoot takes the picture. A list has to
 * be submitted again before each further picture. The decoder tests stand apart and draw nothing.
 */
#include "support/picture_test.h"

using namespace engine;

namespace
{
// Colours hold opacity in the highest byte, then blue, green, and red in the lowest.
constexpr uint32_t White = 0xffffffff;

// A clip of negative width, the default, cuts nothing off.
void AddBox(DrawList& list, Rect box, uint32_t color, Rect clip = {0, 0, -1, 0}, Texture* texture = nullptr)
{
    // Indices count from the start of the list, so the second box of a list begins at vertex 4 and
    // index 6.
    const auto first = static_cast<uint32_t>(list.vertices.size());
    const auto firstIndex = static_cast<uint32_t>(list.indices.size());
    for (Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)})
        list.vertices.push_back({Vector2(box.x, box.y) + corner * box.Size(), {corner.x, 1 - corner.y}, color});
    for (uint32_t i : {0, 1, 2, 0, 2, 3}) list.indices.push_back(first + i);
    list.commands.push_back({texture, clip, firstIndex, 6});
}
}

TEST_F(PictureTest, ListsAreClippedAndDrawnByTheirOrder)
{
    DrawList below, above;
    AddBox(below, {0, 0, 64, 48}, 0xff0000ff);                // red
    AddBox(above, {0, 0, 64, 48}, 0xff00ff00, {16, 8, 8, 4}); // green
    AddBox(above, {0, 0, 64, 48}, 0x80ff0000, {40, 8, 8, 4}); // blue, half opaque
    render::SubmitToScreen(above, 2);
    render::SubmitToScreen(below, 1);
    Shoot();
    EXPECT_EQ(Pixel(15, 9), "#ff0000");
    EXPECT_EQ(Pixel(16, 8), "#00ff00");
    EXPECT_EQ(Pixel(23, 11), "#00ff00");
    EXPECT_EQ(Pixel(16, 12), "#ff0000");
    // 0x80 is 128 of 255: blue gives 128, and 127 of the red below shines through.
    EXPECT_EQ(Pixel(44, 10), "#7f0080");
    Shoot();
    EXPECT_EQ(Pixel(16, 8), "#000000"); // lists count for one frame
}

TEST_F(PictureTest, TexturesStandUprightAndFollowTheirChanges)
{
    Texture texture;
    texture.width = texture.height = 2;
    texture.smooth = texture.mipmaps = false;
    texture.pixels = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 0};
    DrawList list;
    AddBox(list, {0, 0, 64, 48}, White, {0, 0, -1, 0}, &texture);
    render::SubmitToScreen(list, 0);
    Shoot();
    EXPECT_EQ(Pixel(2, 46), "#ff0000");
    EXPECT_EQ(Pixel(62, 46), "#00ff00");
    EXPECT_EQ(Pixel(2, 2), "#0000ff");
    EXPECT_EQ(Pixel(62, 2), "#000000"); // white, but without opacity

    texture.pixels[0] = 0;
    texture.Changed();
    render::SubmitToScreen(list, 0);
    Shoot();
    EXPECT_EQ(Pixel(2, 46), "#000000");
}

TEST(TextureTest, WhatIsNoPictureIsRefused)
{
    const std::string text = "<html>404</html>";
    EXPECT_THROW(Texture::Decode(text.data(), text.size()), std::exception);
    EXPECT_THROW(Texture::Decode(nullptr, 0), std::exception);

    // A download that ended within the list of opacities, which names a length that never comes.
    const std::string half("\x89PNG\r\n\x1a\n"
                           "\0\0\0\xdIHDR\0\0\0\2\0\0\0\2\x8\3\0\0\0\x45\x68\xfd\x16"
                           "\0\0\0\6PLTE\xff\0\0\0\xff\0\xd2\x87\xef\x71"
                           "\0\0\xec@tRNS\xff",
                           60);
    EXPECT_THROW(Texture::Decode(half.data(), half.size()), std::exception);
}

// A few bytes may unpack to gigabytes.
TEST(TextureTest, PicturesOutOfProportionAreRefusedUnopened)
{
    const std::string end("\0\0\0\0IEND\xae\x42\x60\x82", 12);
    const std::string png("\x89PNG\r\n\x1a\n\0\0\0\xdIHDR\0\0\x1f\x40\0\0\x1f\x40\x8\6\0\0\0\0\0\0\0", 33);
    const std::string jpeg("\xff\xd8\xff\xe0\0\4ab\xff\xc2\0\x11\x8\x1f\x40\x1f\x40\3", 18);
    for (const std::string& file : {png + end, jpeg}) try
        {
            Texture::Decode(file.data(), file.size());
            ADD_FAILURE();
        }
        catch (const std::exception& error)
        {
            // The message shows that the size was the reason, and not the missing rest of the
            // file.
            EXPECT_TRUE(std::string(error.what()).starts_with("64000000 pixels")) << error.what();
        }
}
