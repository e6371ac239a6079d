// The store and its scratch cards, by a player's own taps and fingers: what is shown is what the purse gains.

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/scratch/scratch_cards.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/ui/scratch_cover.h"
#include "support/purse_test.h"
#include "ui/navigation/back_button.h"
#include "ui/store/shop_menu.h"

using namespace KRVGameConstants;
using namespace std::chrono_literals;

namespace
{

// Plays through the store from the main menu and compares the purse before and after each
// purchase, video or scratch card. Card builds the path of an offer from its shelf and name, Press
// taps it, and Owned and OwnedAfterCrash tell what the purse holds now and what would survive a
// crash. The scratch card opens above the store under its own root, so its paths start from Setup.
// Offers swap a Now button for a Later button when they are used up, which is why tests name one
// or the other. Pauses after presses belong to the sequence, since the next element may not be
// there yet.
class ShopTest : public PurseTest
{
protected:
    static constexpr const char* Setup = "/ScratchCard/Setup";
    static constexpr const char* Foil = "/ScratchCard/Setup/Card/Foil";

    void OpenStore()
    {
        Press("/Menu/Tabs/Shop");
        Seconds(0.5f);
    }
    void Back()
    {
        KRVBackButtonHelper::BackButtonPressed();
        Seconds(0.3f);
    }
    static std::string Card(const std::string& shelfAndName) { return "/Store/Shelves/Content/" + shelfAndName; }
    // An element that does not exist counts as not shown, so this can also be asked after its
    // screen has been closed.
    static bool IsShown(const std::string& element)
    {
        Object* object = FindObject(element);
        return object && object->IsActive();
    }

    // Line by line, until all that is beneath can be seen, or the prize is won.
    void Scratch()
    {
        const Box& foil = *FindObject(Foil)->Get<Box>();
        const Rect area = foil.Area();
        // Lines are 60 units apart, starting 30 from the edge: a foil 300 high gets five, at 30,
        // 90, 150, 210 and 270. Whether the foil is still there is asked once a line, so a stroke
        // is always finished and the finger lifted, even if the prize is won halfway.
        for (float y = area.y + 30; y < area.y + area.height && IsShown(Foil); y += 60)
            for (float way : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f})
            {
                // Comparing floats exactly is fine here, because 0 and 1 come straight from the
                // literals in the loop.
                const auto phase = way == 0   ? input::Phase::Began
                                   : way == 1 ? input::Phase::Ended
                                              : input::Phase::Moved;
                input::SendTouch(7, phase, foil.ToScreen({area.x + area.width * way, y}));
                Frames(1);
            }
    }
};

}

TEST_F(ShopTest, AScratchCardPaysWhatIsSeenThreeTimes)
{
    OpenStore();
    // Opens a card once before the loop, since each round begins by closing the one left open.
    Press(Card("Free/ScratchCard/Now"));
    Seconds(0.5f);
    const struct
    {
        const char* prize;
        Balances gain;
    } cases[] = {{"Coins2", {100, 0, 0}}, {"blueprint3", {0, 3, 0}}, {"FreeScratch", {}}, {"Coins1", {50, 0, 0}}};
    // Each prize is played three ways: the finger rubs on after the win, the prize is doubled by a
    // video, or the card is closed before the prize is shown.
    for (const auto& c : cases)
        for (const char* way : {"on", "doubled", "left"})
        {
            SCOPED_TRACE(std::string(c.prize) + " " + way);
            scratch_cards::ScratchCardsAvailableCount = 2;
            // The prize is set before the card is closed and opened again, so that the new card is
            // laid out for it. Two cards in stock let the count show whether one was spent.
            scratch_cards::prizeDrawn = c.prize;
            Press(Setup + std::string("/Close"));
            Press(Card("Free/ScratchCard/Now"));
            Seconds(0.5f);
            Balances expected = Owned();
            Scratch();
            for (size_t i = 0; i < expected.size(); ++i) expected[i] += c.gain[i];
            EXPECT_EQ(Owned(), expected);
            // The prize has to be stored as soon as the foil is rubbed off, before the prize panel
            // appears, or a crash during the celebration would lose it.
            EXPECT_EQ(OwnedAfterCrash(), expected);
            // An ordinary prize leaves one card of two. FreeScratch pays nothing into the purse,
            // but the count stays at 2.
            EXPECT_EQ(scratch_cards::ScratchCardsAvailableCount, c.gain == Balances{} ? 2 : 1);
            if (std::string_view(way) == "left") // before the prize is shown
            {
                Press(Setup + std::string("/Close"));
                // Waits long enough for a late payment to show: the prize was paid while
                // scratching and must not be paid again after the card is closed.
                Seconds(5);
                EXPECT_EQ(Owned(), expected);
                // Leaves a card open, as the first Close of the next round expects.
                Press(Card("Free/ScratchCard/Now"));
                Seconds(0.5f);
                continue;
            }
            const std::string won = Setup + std::string("/Won");
            if (std::string_view(way) == "on") // and rubs on, where buttons will be
            {
                // Puts the finger down again and holds it. The panel with its buttons must wait
                // until it is lifted, or the rubbing finger could hit one of them.
                input::SendTouch(7, input::Phase::Began, {640, 200});
                Seconds(3);
                EXPECT_FALSE(IsShown(won));
                input::SendTouch(7, input::Phase::Ended, {640, 200});
            }
            Seconds(6);
            if (c.gain == Balances{}) continue;
            // One of the two is zero in these cases, so the sum is the number on the panel: 100
            // for Coins2, 3 for blueprint3.
            const int count = c.gain[0] + c.gain[1];
            EXPECT_EQ(Number(won + "/Prize/Amount/Count"), count);
            if (std::string_view(way) == "doubled")
            {
                Press(won + "/Buttons/Offers/" + (c.gain[0] > 0 ? "Coins" : "BluePrints"));
                WatchVideo();
                // The video adds the same gain once more: Coins2 brings 100 by scratching and 100
                // by the video, 200 in all.
                for (size_t i = 0; i < expected.size(); ++i) expected[i] += c.gain[i];
                EXPECT_EQ(Owned(), expected);
            }
            Press(won + "/Buttons/Continue");
        }
}

TEST_F(ShopTest, WhoeverLeavesACardHalfScratchedFindsTheSameOne)
{
    OpenStore();
    const auto open = [this] {
        Press(Card("Coins/ScratchCard/Now"));
        Seconds(0.5f);
        return scratch_cards::prizeDrawn.Get();
    };
    Press("/Store/Tabs/Coins");
    Seconds(1);
    const std::string prize = open();
    // Looks the cover up anew at each call, so no pointer is kept while the card is closed and
    // opened.
    const auto foil = [] { return FindObject(Foil)->Get<ScratchCover>(); };
    foil()->Rub({-100, 0}, {100, 0});
    const float rubbed = foil()->Progress();
    // Stops here if nothing was rubbed off: comparing zero with zero below would prove nothing.
    ASSERT_GT(rubbed, 0);
    // Repeated, because a prize drawn anew could match the old one by chance once, but hardly
    // eight times running.
    for (int i = 0; i < 8; ++i)
    {
        Press(Setup + std::string("/Close"));
        EXPECT_EQ(open(), prize);
        EXPECT_EQ(foil()->Progress(), rubbed);
    }
    EXPECT_EQ(Owned(), Balances{});
}

TEST_F(ShopTest, KeysBuyTheNextCardAndWhoHasNoneIsShownWhereTheyAre)
{
    OpenStore();
    scratch_cards::ScratchCardsAvailableCount = 0;
    scratch_cards::HasCard();
    Press("/Store/Tabs/Coins");
    Seconds(1);
    Press(Card("Coins/ScratchCard/Later"));
    Seconds(0.5f);
    const std::string buy = Setup + std::string("/NoCard/Buy");
    Press(buy);
    Seconds(0.5f);
    EXPECT_EQ(services.analytics.Last("display_mini_game").Text("action"), "tap");
    // The button may have either name. The second press is tried if the first finds nothing, and
    // the test stops if both fail, as the steps below rely on the answer.
    ASSERT_TRUE(ui::Press("Yes") || ui::Press("YesButton"));
    Seconds(1);
    EXPECT_FALSE(IsShown(Setup));
    // Tab 2 holds the keys: a player who can't pay is led to where they are had.
    EXPECT_EQ(FindObject("/Store/Tabs")->Get<SegmentedControl>()->Selected(), 2);

    // Pays out exactly the price of one card, so an empty purse afterwards shows that the full
    // price was taken and nothing else.
    PayOut(scratch_cards::Price());
    Press("/Store/Tabs/Coins");
    Seconds(1);
    Press(Card("Coins/ScratchCard/Later"));
    Seconds(0.5f);
    Press(buy);
    EXPECT_EQ(Owned(), Balances{});
    EXPECT_EQ(OwnedAfterCrash(), Balances{});
    EXPECT_TRUE(IsShown(Foil));
}

TEST_F(ShopTest, VideosBringKeysAndBlueprintsOnceADay)
{
    const dates::Time evening = dates::FromIsoText("2026-12-24T19:00:00").value();
    time::SetDate(evening);
    Seconds(1.5f);
    OpenStore();
    const struct
    {
        const char* tab;
        int videos;
        Balances gain;
    } cases[] = {{"Keys", 3, {0, 0, 1}}, {"Blueprints", 2, {0, 2, 0}}};
    for (const auto& c : cases)
    {
        // The shelf and its offer share a name, so "Keys" becomes "Keys/Keys".
        const std::string card = Card(fmt::format("{0}/{0}", c.tab));
        Press(std::string("/Store/Tabs/") + c.tab);
        Seconds(1);
        Balances expected = Owned();
        // The purse is compared before each video, so a reward that comes too early is noticed: of
        // three videos for a key, the first two must bring nothing.
        for (int video = 1; video <= c.videos; ++video)
        {
            EXPECT_EQ(Owned(), expected);
            Press(card + "/Now");
            WatchVideo();
        }
        for (size_t i = 0; i < expected.size(); ++i) expected[i] += c.gain[i];
        EXPECT_EQ(Owned(), expected);
        EXPECT_EQ(OwnedAfterCrash(), expected);
        EXPECT_FALSE(IsShown(card + "/Now"));
        EXPECT_TRUE(IsShown(card + "/Later"));
    }
    scratch_cards::ScratchCardsAvailableCount = 0;
    Back();
    Seconds(1);
    // The mark on the shop's tab is out while both video offers are used up and no scratch card is
    // left. It has to come back once the wait is over.
    EXPECT_FALSE(IsShown("/Menu/Tabs/Shop/New"));
    OpenStore();
    // The wait runs from the last use and not to midnight: 22:59 hours after the evening it is
    // already the next day, yet the offer stays shut. Six minutes later it is open.
    time::SetDate(evening + 22h + 59min);
    Seconds(1.5f);
    EXPECT_FALSE(IsShown(Card("Keys/Keys/Now")));
    time::SetDate(evening + 23h + 5min);
    Seconds(1.5f);
    EXPECT_TRUE(IsShown(Card("Keys/Keys/Now")));
    Back();
    Seconds(1);
    EXPECT_TRUE(IsShown("/Menu/Tabs/Shop/New"));
}

TEST_F(ShopTest, ItsPurseKnowsWhatIsOpenedAboveIt)
{
    OpenStore();
    Press(Card("Free/Crate/Now"));
    Seconds(1);
    const Balances before = Owned();
    Press("/Rewards/Free/Open");
    Seconds(4);
    Press("/Rewards/FreeOpened/Buttons/Continue");
    Seconds(0.5f);
    Back();
    // Makes sure that the crate gave something, since otherwise labels that were never refreshed
    // would pass the next check.
    EXPECT_NE(Owned(), before);
    EXPECT_EQ((Balances{Number("/Store/Purse/Coins/Amount"), Number("/Store/Purse/Blueprints/Amount"),
                        Number("/Store/Purse/Keys/Amount")}),
              Owned());
}

TEST_F(ShopTest, OpensOnceOverEachScreenAndLeadsBackToIt)
{
    using Names = std::vector<std::string>;
    // Lists the open scenes in their order, so the last one is the one that was opened on top.
    const auto open = [] {
        Names names;
        for (const Scene* scene : scenes::All()) names.push_back(scene->name);
        return names;
    };
    const struct
    {
        const char* screen;
        // Over the main menu the store takes the place of Campus_Menu, which has to return when
        // the store closes. Over the other two screens it is simply added.
        Names before, with;
    } cases[] = {{"Main_Menu_Day", {"Main_Menu_Day", "Campus_Menu"}, {"Main_Menu_Day", "Shop_Menu"}},
                 {"Garage", {"Garage"}, {"Garage", "Shop_Menu"}},
                 {"GameOver", {"GameOver"}, {"GameOver", "Shop_Menu"}}};
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.screen);
        scenes::Load(c.screen);
        Seconds(1);
        EXPECT_EQ(open(), c.before);
        EXPECT_FALSE(neighbours.IsStoreOpen());
        // Asks for the store twice. The second call must not open another one, but has to move the
        // open one to its tab: COINS is tab 1.
        for (const StorePreference tab : {StorePreference::KEYS, StorePreference::COINS})
            neighbours.OpenStore(tab), Seconds(1);
        EXPECT_EQ(open(), c.with);
        EXPECT_TRUE(neighbours.IsStoreOpen());
        EXPECT_EQ(FindObject("/Store/Tabs")->Get<SegmentedControl>()->Selected(), 1);

        Press(Card("Coins/Gift/Now")); // lies over it, and leads back to it
        Seconds(0.5f);
        EXPECT_EQ(open().back(), "Rewards");
        // One step back closes just the rewards, and the next one closes the store.
        Back();
        EXPECT_EQ(open(), c.with);
        Back();
        EXPECT_EQ(open(), c.before);
        EXPECT_FALSE(neighbours.IsStoreOpen());
    }
}

TEST_F(ShopTest, TheTabFollowsTheShelves)
{
    OpenStore();
    const auto& tabs = *FindObject("/Store/Tabs")->Get<SegmentedControl>();
    auto& row = *FindObject("/Store/Shelves")->Get<ScrollView>();
    EXPECT_EQ(tabs.Selected(), 0);
    // Goes from the last tab to the first, so that each press has to scroll the shelves.
    for (const auto& [name, tab] : {std::pair("Blueprints", 3), std::pair("Keys", 2), std::pair("Coins", 1)})
    {
        Press(std::string("/Store/Tabs/") + name);
        Seconds(1.5f);
        EXPECT_EQ(tabs.Selected(), tab);
        EXPECT_TRUE(ui::IsShown(*FindObject(Card(name))));
    }
    int last = 0;
    for (float place : {0.0f, 0.2f, 0.4f, 0.6f, 0.8f, 1.0f})
    {
        row.SetNormalizedPosition({place, 0});
        Frames(2);
        // While the row moves from one end to the other the tab may stay or advance, but must not
        // jump back. It has to end on the last one, 3.
        EXPECT_GE(tabs.Selected(), last);
        last = tabs.Selected();
    }
    EXPECT_EQ(last, 3);
}
