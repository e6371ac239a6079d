// Models, pictures and sounds with wrong bytes: they are refused, or look and sound wrong.

#include "engine/audio/audio.h"
#include "engine/render/model.h"
#include "engine/render/model_shape.h"
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"
#include "engine/ui/texture_atlas.h"
#include "support/engine_test.h"

using namespace engine;

namespace
{

class DamagedFilesTest : public AssetTest
{
protected:
    // The file with a few other bytes, or without its end.
    void Damage(const std::filesystem::path& file, const std::filesystem::path& to)
    {
        std::ifstream stream(file, std::ios::binary);
        std::string bytes(std::istreambuf_iterator<char>(stream), {});
        const int last = static_cast<int>(bytes.size()) - 1;
        if (random::Chance(0.2f)) bytes.resize(random::Int(0, last));
        for (int i = random::Int(1, 20); i > 0 && !bytes.empty(); --i)
        {
            const int size = static_cast<int>(bytes.size());
            const int reach = random::Chance(0.7f) ? std::min(size, 2000) : size; // what steers the reading comes first
            bytes[random::Int(0, reach - 1)] = static_cast<char>(random::Int(0, 255));
        }
        Write(to.string(), bytes);
    }
};

}

TEST_F(DamagedFilesTest, AreRefusedOrReadAsTheyAre)
{
    static unsigned seed = 0; // goes on when the test is repeated
    std::map<std::string, std::vector<std::filesystem::path>> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(own / "resources"))
        files[entry.path().extension()].push_back(entry.path());
    for (auto& [ending, found] : files) std::ranges::sort(found); // the same damage on every machine
    for (const std::string ending : {".glb", ".ogg", ".png", ".jpg", ".svg"})
        for (int i = 0; i < 40 && !files[ending].empty(); ++i)
        {
            random::Seed(++seed);
            log::Capture log;
            Damage(random::Pick(files[ending]), "resources/Damaged" + ending);
            if (ending == ".glb")
                resources::Load<Model>("Damaged")->ShapeOf("");
            else if (ending != ".ogg")
            {
                if (auto* sprite = resources::Load<Sprite>("Damaged")) sprite->At(1, TextureAtlas::OfScreen());
            }
            else if (auto* sound = resources::Load<Sound>("Damaged"))
                while (!sound->Decoded()) std::this_thread::yield();
            resources::UnloadAll();
            std::filesystem::remove(folder / ("resources/Damaged" + ending));
        }
}

// Else the colours after the first are read from whatever lies behind it in memory.
TEST_F(DamagedFilesTest, AGradientMayLackAllColorsButOne)
{
    Write("resources/Red.svg", R"svg(<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64">
        <linearGradient id="fade"><stop offset="0" stop-color="#ff0000"/></linearGradient>
        <rect width="64" height="64" fill="url(#fade)"/></svg>)svg");
    const auto [page, area] = resources::Load<Sprite>("Red")->At(1, TextureAtlas::OfScreen());
    for (const float across : {0.25f, 0.5f, 0.75f})
    {
        const int x = static_cast<int>((area.x + area.width * across) * page->width),
                  y = static_cast<int>((area.y + area.height / 2) * page->height);
        const uint8_t* pixel = &page->pixels[(static_cast<size_t>(y) * page->width + x) * 4];
        EXPECT_EQ(std::vector<int>(pixel, pixel + 4), std::vector<int>({255, 0, 0, 255}));
    }
}
