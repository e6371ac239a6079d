// What messages say in a log.

#include "framework/game/game_messages.h"
#include "framework/items/item_messages.h"
#include "framework/messaging/message_log.h"
#include "framework/placeholders/facebook.h"
#include "support/game_test.h"

using namespace framework;

using MessageTexts = GameTest;

TEST_F(MessageTexts, NameWhatHasChanged)
{
    Start(R"("LevelSetupMode": "Automatic", "NumberOfAutoCreatedLevels": 3)");
    Level& level = *GameManager::Instance()->Levels->GetItem(3);
    Player& player = *GameManager::Instance()->GetPlayer();
    FacebookAppRequestMessage invitation;
    invitation.Result = FacebookResult::OK;
    invitation.InvitedFriends = {"Ann", "Ben"};
    invitation.ResultText = "sent";
    const std::pair<std::string, const char*> texts[] = {
        {LivesChangedMessage(2, 3).Text(), "New Lives 2, Old Lives 3"},
        {HealthChangedMessage(0.5f, 1).Text(), "New Health 0.5, Old Health 1"},
        {PlayerCoinsChangedMessage(player, 20, 10).Text(), "New Coins 20, Old Coins 10"},
        {LevelHighScoreChangedMessage(level, 7, 5).Text(), "Level 3, New High Score 7, Old High Score 5"},
        {CoinsChangedMessage(level, 1, 0).Text(), "GameItem Type Level, GameItem Number 3, New Coins 1, Old Coins 0"},
        {StarsWonMessage(level, 3, 1).Text(), "Level 3, New Stars Won 3, Old Stars Won 1"},
        {LevelChangedMessage(level, nullptr).Text(), "New Level Level 3, Old Level "},
        {GameUnlockedMessage(true).Text(), "Is Unlocked True"},
        {DeviceOrientationChangedMessage(screen::Orientation::Portrait, screen::Orientation::LandscapeLeft).Text(),
         "DeviceOrientationChangedMessage Old: LandscapeLeft, New: Portrait"},
        {ResolutionChangedMessage({800, 600}, {640, 480}).Text(),
         "ResolutionChangedMessage Old: (640, 480), New: (800, 600)"},
        {invitation.Text(), "Facebook App Request Message: OK 2 sent"},
    };
    for (const auto& [text, expected] : texts) EXPECT_EQ(text, expected);

    Counter& counter = *level.GetCounter("Progress");
    const std::pair<std::string, const char*> names[] = {
        {PlayerCoinsChangedMessage(player, 20, 10).Name(), "PlayerCoinsChangedMessage"},
        {HighScoreChangedMessage(level, 2, 1).Name(), "HighScoreChangedMessage"},
        {LevelChangedMessage(level, nullptr).Name(), "LevelChangedMessage"},
        {CounterFloatAmountBestChangedMessage(level, counter, 1, 0).Name(), "CounterFloatAmountBestChangedMessage"},
        {GameWonMessage().Name(), "GameWonMessage"},
    };
    for (const auto& [name, expected] : names) EXPECT_EQ(name, expected);
}

TEST(MessageLog, CountsWhatIsPutIntoIt)
{
    using enum MessageLogEntry::LogEntryType;
    MessageLogHandler().AddLogEntry(Send, "Lost", "", ""); // without a log
    const MessageLogHandler handler{&MessageLog::Create()};
    for (const auto type : {AddListener, AddListener, RemoveListener, Send, Send, Send})
        handler.AddLogEntry(type, "News", "3 cars", "from the garage");
    handler.Log->Clear();
    handler.AddLogEntry(Send, "News", "4 cars", "");
    ASSERT_EQ(MessageLog::Create().LogEntries.size(), 1u);
    EXPECT_EQ(MessageLog::Create().LogEntries[0].Contents, "4 cars");
    EXPECT_EQ(MessageLog::Create().Statistics["News"].MessageCount, 4);
    EXPECT_EQ(MessageLog::Create().Statistics["News"].HandlerCount, 1);
    EXPECT_FALSE(MessageLog::Create().Statistics.contains("Lost"));
}
