// A game that draws off screen, for tests that look at the picture. They are skipped where there is no
// OpenGL.
#pragma once

#include "engine/render/renderer.h"
#include "support/engine_test.h"

class PictureTest : public EngineTest
{
protected:
    void SetUp() override
    {
        if (!engine::render::OpenOffscreen(width, height)) GTEST_SKIP() << "no OpenGL without a display here";
    }
    void TearDown() override { engine::render::Close(); }

    // Draws a frame and keeps its picture.
    void Shoot()
    {
        auto file = std::filesystem::temp_directory_path() / "shot.png";
        runtime->Frame(FrameTime);
        ASSERT_TRUE(engine::render::SaveShot(file));
        shot = engine::Texture::Read(file);
        std::filesystem::remove(file);
    }
    // "#rrggbb", counted from the lower left corner.
    std::string Pixel(int x, int y) const
    {
        const uint8_t* p = At(x, y);
        return fmt::format("#{:02x}{:02x}{:02x}", p[0], p[1], p[2]);
    }
    // 0..255
    float Brightness(int x, int y) const
    {
        const uint8_t* p = At(x, y);
        return (p[0] + p[1] + p[2]) / 3.0f;
    }

    int width = 64, height = 48;
    std::unique_ptr<engine::Texture> shot;

private:
    const uint8_t* At(int x, int y) const
    {
        return &shot->pixels[(static_cast<size_t>(shot->height - 1 - y) * shot->width + x) * 4];
    }
};
