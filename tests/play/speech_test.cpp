#include "play/hud/speech.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace
{

using Remark = Speech::Remark;

class SpeechTest : public testing::Test
{
protected:
    struct Attempt
    {
        double at; // seconds
        Remark remark;
    };

    // What is heard, and from when on. A panel stays for 4.5 seconds.
    std::string Hear(const std::vector<Attempt>& attempts)
    {
        Speech speech;
        std::string heard;
        double goes = 0;
        int count = 0;
        for (int tenth = 0; tenth < 200; ++tenth)
        {
            now = tenth / 10.0;
            if (now >= goes) speech.End();
            for (const Attempt& attempt : attempts)
                if (attempt.at == now) speech.Say(attempt.remark, now);
            const Remark* said = speech.At(now);
            if (!said || std::exchange(count, speech.Count()) == speech.Count()) continue;
            goes = now + 4.5;
            heard += fmt::format("{}{} {}", heard.empty() ? "" : ", ", now, said->Words());
            if (said->coins > 0) heard += fmt::format(" +{}", said->coins);
        }
        return heard;
    }

    static Remark Hint(const char* text) { return {Mood::Happy, Notice::Plain(text)}; }
    static Remark Advice(const char* text) { return {Mood::Calm, Notice::Plain(text)}; }
    static Remark Scolding(const char* text) { return {Mood::Stern, Notice::Plain(text)}; }
    static Remark Bump(const char* text) { return {Mood::Stern, Notice::Plain(text).AtOnce()}; }
    static Remark Loss(const char* text, size_t deed) { return {Mood::Stern, Notice::Plain(text).About(deed)}; }
    static Remark Coins(const char* text)
    {
        return {.mood = Mood::Happy, .notice = Notice::Plain(text), .panel = Speech::Panel::Reward, .coins = 20};
    }
    static Remark Blinkers(const char* text)
    {
        return {.mood = Mood::Happy, .notice = Notice::Plain(text), .panel = Speech::Panel::Blinkers};
    }
    static Remark Important(Remark remark)
    {
        remark.notice.isImportant = true;
        return remark;
    }
    Remark Until(double end, Remark remark) const
    {
        remark.notice.isSo = [this, end] { return now < end; };
        return remark;
    }

    double now = 0;
};

}

TEST_F(SpeechTest, WhatIsImportantIsHeardOutButForWhatIsWrong)
{
    EXPECT_EQ(Hear({{0, Hint("one")}, {1, Hint("two")}}), "0 one, 1 two");
    EXPECT_EQ(Hear({{0, Important(Hint("one"))}, {1, Important(Hint("two"))}, {2, Hint("three")}}), "0 one, 4.5 three");
    EXPECT_EQ(Hear({{0, Important(Hint("one"))}, {1, Advice("two")}}), "0 one, 1 two");
    EXPECT_EQ(Hear({{0, Important(Advice("one"))}, {1, Scolding("two")}}), "0 one, 4.5 two");
    EXPECT_EQ(Hear({{0, Important(Advice("one"))}, {1, Loss("two", 1)}}), "0 one, 1 two");
    EXPECT_EQ(Hear({{0, Important(Advice("one"))}, {1, Hint("two")}, {2, Bump("three")}}), "0 one, 2 three");
    EXPECT_EQ(Hear({{0, Important(Hint("one"))}, {1, Hint("two")}, {2, Scolding("three")}}), "0 one, 2 three, 6.5 two");
    const Remark again = Important(Advice("two"));
    EXPECT_EQ(Hear({{0, Loss("one", 1)}, {1, again}, {1.2, again}, {1.4, again}}), "0 one, 2.5 two");
}

TEST_F(SpeechTest, WhatHasCostAStarIsReadBeforeAllElse)
{
    EXPECT_EQ(Hear({{0, Loss("one", 1)}, {1, Bump("two")}}), "0 one, 2.5 two");
    EXPECT_EQ(Hear({{0, Loss("one", 1)}, {1, Loss("two", 1)}}), "0 one, 1 two") << "they tell of the same deed";
    EXPECT_EQ(Hear({{0, Loss("one", 1)}, {1, Loss("two", 2)}, {2, Hint("three")}}), "0 one, 2.5 two, 5 three");
}

TEST_F(SpeechTest, APraiseWithCoinsInterruptsNobodyAndIsForgottenSoon)
{
    EXPECT_EQ(Hear({{0, Coins("one")}, {0.5, Coins("two")}, {2, Coins("three")}}),
              "0 one +20, 0.5 one\ntwo +40, 2 three +20");
    EXPECT_EQ(Hear({{0, Coins("one")}, {0.5, Hint("two")}}), "0 one +20, 1.5 two");
    EXPECT_EQ(Hear({{0, Coins("one")}, {0.5, Scolding("two")}}), "0 one +20, 0.5 two");
    EXPECT_EQ(Hear({{0, Hint("one")}, {2, Coins("two")}}), "0 one, 4.5 two +20");
    EXPECT_EQ(Hear({{0, Hint("one")}, {0.5, Coins("two")}}), "0 one");
}

TEST_F(SpeechTest, WhatIsToldOnceInALifeIsNeverForgotten)
{
    EXPECT_EQ(Hear({{0, Important(Hint("one"))}, {0.5, Blinkers("two")}, {1, Hint("three")}}),
              "0 one, 4.5 three, 9 two");
    EXPECT_EQ(Hear({{0, Important(Hint("one"))}, {0.5, Blinkers("two")}, {1, Blinkers("two")}}), "0 one, 4.5 two");
    double told = 0;
    Remark hint = Hint("two");
    hint.notice = hint.notice.Then([&] { told = now; });
    Hear({{0, Important(Hint("one"))}, {1, hint}});
    EXPECT_EQ(told, 4.5) << "it counts as it is said";
}

TEST_F(SpeechTest, WhatIsNoLongerSoGoesAndTheHintThatItCutShortComesBack)
{
    EXPECT_EQ(Hear({{0, Advice("one")}, {1, Until(1.5, Scolding("two"))}}), "0 one, 1 two, 2.2 one");
    EXPECT_EQ(Hear({{0, Until(2, Advice("one"))}, {1, Until(1.5, Scolding("two"))}}), "0 one, 1 two");
    EXPECT_EQ(Hear({{0, Important(Advice("one"))}, {1, Until(4, Hint("two"))}}), "0 one");
    EXPECT_EQ(Hear({{0, Until(1, Important(Advice("one")))}, {0.5, Hint("two")}}), "0 one, 1.2 two");
}
