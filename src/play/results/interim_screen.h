// Closes a level that was won: its stars and coins, and one offer. That is to watch a video for more coins, or a race that
// the win has opened. From the third level on the level-end screen follows.
//
// The free drive has a screen of its own that derives from this one, and begins in its own way.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "framework/localisation/localisable.h"
#include "play/results/driving_licence.h"

class InterimScreen : public Newest<InterimScreen>
{
    COMPONENT(InterimScreen)

public:
    // ---- The result

    Ref<Object> team1, team2; // the instructors, by the group that the player has chosen
    Ref<Text> captionText, CoinsEarnedText, forStarsText, BluePrintEarnedText;
    std::vector<LocalisableText> StarCaptionText = std::vector<LocalisableText>(3); // for one, two and three stars
    LocalisableText examCaption;                                                    // for a driving test
    Ref<Object> bluePrintsPanel;                                                    // where there are some

    int CoinsEarnedAmount() const { return coinsEarnedAmount; }
    void SetCoinsEarnedAmount(int coins);
    Event<> CoinsEarnedUpdated;

    Ref<Object> offer, crates;   // come after the stars
    Ref<DrivingLicence> licence; // before anything else can be pressed: nobody gets past it
    void StarsLanded();
    static constexpr float Glance = 0.7f; // seconds, at stars that a hurried player has made land at once

    // ---- More coins for a video. The offers take turns: three times the coins, then twice.

    Ref<Object> Coin_flipperPanel, two_X, three_X;
    Ref<Image> twoX_titleImage;
    Ref<Sprite> balck_two_X_sprite; // for that image, where the offer is to double
    Ref<Text> double_coins_display;
    Ref<Object> watch_vide_button, CoinsWonPanel, CoinsMultiplierPanel;
    static inline int Multiplier = 2, MultiplierCounter = 0; // of the last offer; offers since the game was started
    int MultiplerCoinAmount = 0;                             // what the level has paid with the video

    void WatchVideoToMultiplyCoin();
    void OfferTwice(); // the time of a better offer is over

    // ---- A race

    Ref<Object> challengePanel;
    Ref<Text> rewardtext; // its prize

    void StartLevel();

    // ---- Whether the player likes the game

    Ref<Object> rateUsPanel, FeedbackPanel;

    void RateGame();
    void RateUsPopupLater();
    void RateUsPopupclose();
    void FeedbackButton();
    static bool ShouldShowRateUsPopup(); // for a screen that would ask after every third win, on whichever day

    // ---- On

    Ref<Object> Scratch_Panel; // lies over the offer
    bool nextPressed = false;  // the next drive is on its way, and is told of if it needs the network
    bool glances = false;      // at the stars, before the next try

    // ---- Raised for those who count what players do

    static inline Event<const InterimScreen&> opened; // with the result and the offer
    static inline Event<int> raceAccepted;
    static inline Event<std::string_view> ratingAnswered; // "later", "close", "rate_now" or "feedback"
    static inline Event<const char*> left;                // by its button "next" or "replay"
    int Race() const { return race; }                     // to which the player is invited; 0: to none

    void ShowEndScreen(); // or the next level
    void Replay();
    void OpenLevelSelect();
    void OpenFreeGifts();

private:
    void OnCreate() override;
    void OnStart() override;

    void ShowResult();

    void OfferCoins();
    void ShowMultiplier() const;
    void GiveMultipledCoins();
    void InviteToRace(int number);

    void ShowingRateUsPopup(); // where it is time to ask
    bool IsTimeToAsk(int day) const;
    Routine HideBannerSoon();

    int coinsEarnedAmount = 0;
    int race = 0;
    double landed = 0;
};
