#include "platform/asset_packs.h"

#include "engine/storage/files.h"
#include "support/engine_test.h"

using platform::AssetPacks, platform::PackRetrieval;

class AssetPacksTest : public AssetTest
{
protected:
    std::shared_ptr<PackRetrieval> Retrieve(const std::string& pack)
    {
        auto retrieval = AssetPacks().Retrieve(pack);
        EXPECT_NE(retrieval->status, PackRetrieval::Status::Available);
        for (int i = 0; i < 100 && retrieval->progress < 1; ++i) Frames(1);
        return retrieval;
    }
};

TEST_F(AssetPacksTest, PacksComeWholeAndGoAgain)
{
    Write("packs/sedan/model.txt", "four doors");
    Write("packs/sedan/paint/red.txt", "red");
    std::optional<uint64_t> size, unknown = 1;
    AssetPacks().GetSize("sedan", [&](auto bytes) { size = bytes; });
    AssetPacks().GetSize("../scenes", [&](auto bytes) { unknown = bytes; });
    EXPECT_FALSE(AssetPacks().IsDownloaded("sedan"));

    auto sedan = Retrieve("sedan");
    EXPECT_EQ(sedan->status, PackRetrieval::Status::Available);
    EXPECT_EQ(engine::files::Read(sedan->folder / "paint/red.txt"), "red");
    EXPECT_TRUE(AssetPacks().IsDownloaded("sedan"));
    EXPECT_EQ(size, 13);
    EXPECT_FALSE(unknown);

    AssetPacks().Remove("sedan");
    EXPECT_FALSE(AssetPacks().IsDownloaded("sedan"));
    AssetPacks().Retrieve("sedan")->cancelled = true; // by a player who changes their mind
    EXPECT_EQ(Retrieve("sedan")->status, PackRetrieval::Status::Available);
    EXPECT_EQ(Retrieve("tank")->error, "PackUnavailable");
}
