// The interface kit as authors find it.

#include "support/interface_test.h"

using namespace engine;

using InterfaceKitTest = InterfaceTest;

TEST_F(InterfaceKitTest, EveryTemplateAndTheGalleryLoadWithoutComplaint)
{
    log::Capture log;
    const std::filesystem::path folder = resources::AssetFolder() / "resources";
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder / "UI/Kit"))
    {
        if (!file.is_regular_file()) continue;
        const std::string path = std::filesystem::relative(file.path(), folder).generic_string();
        const Object* made = resources::Load<Object>(path.substr(0, path.find('.')));
        ASSERT_TRUE(made) << path;
        Instantiate(*made, &canvas.Owner());
    }
    Frames(2);
    scenes::Load("InterfaceGallery");
    Frames(3);
    for (const char* page : {"Controls", "Texts", "Lists", "Rewards", "Driving", "Dialogs"})
    {
        EXPECT_TRUE(ui::Press("/Interface/Choice/" + std::string(page)));
        Frames(3);
        EXPECT_TRUE(FindObject("/Interface/Pages/" + std::string(page))->IsActive());
    }
    for (const log::Capture::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}
