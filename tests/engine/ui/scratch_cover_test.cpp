#include "engine/ui/scratch_cover.h"

#include "engine/ui/pointer_events.h"
#include "support/interface_test.h"

using namespace engine;
using input::Phase;

using ScratchCoverTest = InterfaceTest;

TEST_F(ScratchCoverTest, FingersRubItOffAndReachWhatLiesBeneath)
{
    Object& card = Add("card", {0, 0, 400, 200});
    Object& prize = Add("prize", {180, 80, 40, 40}, &card);
    int entries = 0;
    prize.Add<PointerEvents>().entered.Add(&prize, [&](const Pointer&) { ++entries; });
    auto& cover = CreateObject("cover", &card).Add<ScratchCover>();
    cover.brushSize = 100;
    std::vector<float> told;
    cover.progressed.Add(&cover, [&](float progress) { told.push_back(progress); });

    Touch(1, Phase::Began, {0, 100});
    Touch(1, Phase::Moved, {200, 100});
    Touch(1, Phase::Moved, {400, 100});
    Touch(1, Phase::Ended, {400, 100});
    EXPECT_NEAR(cover.Progress(), 0.45f, 0.1f) << "a stroke of half its height, however fast";
    EXPECT_EQ(told.back(), cover.Progress());
    EXPECT_EQ(entries, 1);

    const float before = cover.Progress();
    Object& dialog = Add("dialog", {0, 0, 1920, 1080});
    Touch(1, Phase::Began, {0, 10});
    Touch(1, Phase::Moved, {400, 10});
    Touch(1, Phase::Ended, {400, 10});
    EXPECT_EQ(cover.Progress(), before) << "a dialog keeps fingers away";
    dialog.SetActive(false);
    cover.Restore();
    EXPECT_EQ(cover.Progress(), 0);

    cover.Owner().SetActive(false);
    Touch(1, Phase::Began, {200, 100});
    cover.Owner().SetActive(true);
    cover.Restore();
    Touch(1, Phase::Ended, {200, 100});
    EXPECT_EQ(cover.Progress(), 0) << "what was pressed to get a new card rubs nothing off it";

    Texture brush;
    brush.width = brush.height = 2;
    brush.pixels = {0, 0, 0, 255, 0, 0, 0, 0, 0, 0, 0, 255, 0, 0, 0, 0}; // only its left half rubs
    cover.brush = brush;
    cover.brushSize = 400;
    cover.Rub({200, 100}, {200, 100}); // its middle
    EXPECT_NEAR(cover.Progress(), 0.5f, 0.03f);
}
