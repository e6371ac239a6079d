// The question whether to get a newer version, in the main menu.

#include "core/state/economy.h"
#include "core/state/remote_values.h"
#include "engine/app/app.h"
#include "engine/ui/interface.h"
#include "support/engine_test.h"
#include "support/scripted_services.h"

using UpdatePopUpTest = EngineTest;

TEST_F(UpdatePopUpTest, AsksOnceWhereThereIsSomethingToGet)
{
    const struct
    {
        float latest;
        const char* page;
        int shownBefore;
        bool asks;
    } cases[] = {{1, "https://example.org/game", 0, false},
                 {999, "", 0, false},
                 {999, "https://example.org/game", 1, false},
                 {999, "https://example.org/game", 0, true}};
    ScriptedServices services;
    for (const auto& c : cases)
    {
        Restart();
        services.settings.storePage = c.page;
        KRVGameConstants::LatestAppVersion = c.latest;
        KRVGameConstants::TimesUpdatePopupShown = c.shownBefore;
        scenes::Load("Main_Menu_Day");
        Seconds(0.5f);
        EXPECT_EQ(ui::Shows("The driving school has new lessons"), c.asks) << c.latest << c.page << c.shownBefore;
    }
    const size_t pages = app::OpenedWebPages().size();
    EXPECT_TRUE(ui::Press("/UpdateGame/Dialog/Content/Buttons/OkButton"));
    Frames(3);
    ASSERT_EQ(app::OpenedWebPages().size(), pages + 1);
    EXPECT_EQ(app::OpenedWebPages().back(), "https://example.org/game");
}
