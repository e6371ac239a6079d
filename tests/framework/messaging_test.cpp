// The message bus and components that listen to it.

#include "framework/messaging/run_on_message.h"
#include "support/engine_test.h"

using namespace framework;

namespace
{

struct NewsMessage : ChangedMessage<int>
{
    using ChangedMessage::ChangedMessage;
};
struct RumourMessage : BaseMessage
{
};

class Listener : public RunOnMessage<NewsMessage, RumourMessage>
{
    COMPONENT(Listener)

public:
    std::function<void()> react;
    bool handles = false;

    bool RunMethod(const NewsMessage& message) override { return Hear("news " + std::to_string(message.New)); }
    bool RunMethod(const RumourMessage&) override { return Hear("rumour"); }

private:
    bool Hear(const std::string& what)
    {
        notes.push_back(Owner().name + " " + what);
        if (react) react();
        return handles;
    }
};

class MessagingTest : public EngineTest
{
protected:
    MessagingTest() { engine::CreateObject("Game").Add<GameManager>(); }
    Listener& Listen(const char* name) { return engine::CreateObject(name).Add<Listener>(); }
};

}

TEST_F(MessagingTest, NobodyMissesAMessageBecauseAnotherGoes)
{
    Listener& a = Listen("a");
    Listen("b");
    Listener& c = Listen("c");
    a.react = [&] {
        a.SetEnabled(false);
        c.SetEnabled(false);
        Listen("d");
        a.react = nullptr;
    };
    GameManager::SafeTriggerMessage(NewsMessage(1, 0));
    EXPECT_EQ(Taken(), (Notes{"a news 1", "b news 1", "d news 1"}));
    a.SetEnabled(true);
    engine::Destroy(engine::FindObject("b"));
    Frames(1);
    GameManager::SafeTriggerMessage(RumourMessage());
    EXPECT_EQ(Taken(), (Notes{"d rumour", "a rumour"}));

    c.SetEnabled(true);
    a.react = [&] {
        for (Listener* one : {&a, &c}) one->SetEnabled(false), one->SetEnabled(true);
    };
    GameManager::SafeTriggerMessage(RumourMessage());
    EXPECT_EQ(Taken(), (Notes{"d rumour", "a rumour", "c rumour"})) << "each hears it once";
}

TEST_F(MessagingTest, QueuedMessagesComeInOrderWithinOneFrame)
{
    EXPECT_FALSE(GameManager::SafeQueueMessage(NewsMessage(1, 0))); // nobody has ever listened
    Listener& a = Listen("a");
    a.react = [&] {
        if (notes.size() == 1) GameManager::SafeQueueMessage(NewsMessage(3, 2));
    };
    EXPECT_TRUE(GameManager::SafeQueueMessage(NewsMessage(2, 1)));
    GameManager::SafeQueueMessage(RumourMessage());
    EXPECT_TRUE(Taken().empty());
    Frames(1);
    EXPECT_EQ(Taken(), (Notes{"a news 2", "a rumour", "a news 3"}));
}

TEST_F(MessagingTest, AMessageToTheFirstEndsWhereItIsHandled)
{
    Listen("a");
    Listen("b").handles = true;
    Listen("c");
    RumourMessage message;
    GameManager::SafeTriggerMessage(message);
    EXPECT_EQ(Taken().size(), 3u);
    message.SendMode = BaseMessage::SendModeType::SendToFirst;
    GameManager::SafeTriggerMessage(message);
    EXPECT_EQ(Taken(), (Notes{"a rumour", "b rumour"}));
}

TEST_F(MessagingTest, AFailingListenerIsNamedAndTheOthersHear)
{
    Listen("a").react = [] { throw std::runtime_error("misheard"); };
    Listen("b");
    engine::log::Capture log;
    GameManager::SafeTriggerMessage(RumourMessage());
    EXPECT_EQ(Taken(), (Notes{"a rumour", "b rumour"}));
    EXPECT_TRUE(log.Contains("a listener for RumourMessage failed: misheard"));
}
