// The interface kit as authors find it.

#include "support/interface_test.h"

using namespace engine;

using InterfaceKitTest = InterfaceTest;

TEST_F(InterfaceKitTest, EveryTemplateAndTheGalleryLoadWithoutComplaint)
{
    log::Capture log;
    for (const auto& file : std::filesystem::directory_iterator(resources::AssetFolder() / "resources/UI/Kit"))
    {
        const std::string name = file.path().filename().string();
        const Object* made = resources::Load<Object>("UI/Kit/" + name.substr(0, name.find('.')));
        ASSERT_TRUE(made) << name;
        Instantiate(*made, &canvas.Owner());
    }
    Frames(2);
    scenes::Load("InterfaceGallery");
    Frames(3);
    for (const char* page : {"Controls", "Texts", "Lists", "Rewards", "Dialogs"})
    {
        EXPECT_TRUE(ui::Press("/Interface/Choice/" + std::string(page)));
        Frames(3);
        EXPECT_TRUE(FindObject("/Interface/Pages/" + std::string(page))->IsActive());
    }
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}
