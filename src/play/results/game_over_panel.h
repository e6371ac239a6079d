// Closes every kind of level. After a loss it says what went wrong; after several losses the player may go on all the same.
// After every other win it shows a picture that leads to another game.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "framework/localisation/localisable.h"
#include "play/results/car_offer_panel.h"
#include "play/results/other_game.h"

class GameOverPanel : public Oldest<GameOverPanel>
{
    COMPONENT(GameOverPanel)

public:
    // ---- The way on

    Ref<Button> NextLevelButton, ReplayLevelWin, ReplayLevelLoseButton;
    Ref<Button> nextAfterLoss;                               // the small one then, since trying again is the large one
    Ref<Object> passLater;                                   // a word beside it, where the lesson was never passed
    LocalisableText NextLevelButtonText, ContinueButtonText; // for the first; the second where no level follows

    void NextLevel();
    void Replay();
    void DriveOn(); // in the car that was just chosen: as the large button does, but never home
    void OpenHome();
    void NextRace();
    void OpenLevelSelect();
    void OpenMoreGames();
    void MoregamesEvents();
    void OpenFreeGifts();
    void OpenSettings();
    void FeedbackButton();

    // ---- How it ended

    Ref<Object> WinPanel, LosePanel, FeedbackPanel;
    Ref<Object> scratchCard;   // not yet for a newcomer
    Ref<Object> TripOverPanel; // the free drive is over
    Ref<Text> LoseText, TripOverText;
    LocalisableText LoseMessage, FreeDriveLoseMessage, PedestrainLoseMessage, TrainsLoseMessage, RunWayRampLoseMessage;
    Ref<Object> BrokenRule; // in place of LoseText, where the lesson was about it
    Ref<Object> examRules;  // the same after a driving test, which counts several
    Ref<Object> LoseTitle, FirstLoseTitle;
    LocalisableText FirstLoseMessage; // of the first lessons, where no car breaks

    void SetupLeftPanel(); // the scene calls it once the screen has come in
    void SetLocalisedTexts();

    // ---- A car

    Ref<CarOfferPanel> CarPanel;

    // After everything that was won: three at once where it is time for that.
    void OfferCars();

    // After wins, cars on offer take turns with the player's own, unless the car that was just tried is about to name its
    // price.
    static bool ShowsOwnCar(bool isWon, bool hasNewLook, bool isInterested, int turn);

    // ---- Another game

    Ref<Object> PoGoPanel;
    Ref<Image> pogoRawImage;

    void Pogo() { otherGame.Open(); } // a tap on it
    void PogoClose() { otherGame.Close(); }

    static inline Event<> opening, opened; // before anything stands on it, and with its buttons

private:
    void OnCreate() override;
    void OnStart() override;

    static bool IsFirstLessonLost();

    std::string WayOn() const;
    void LanguageChanged();
    void SetupRightPanel();
    const LocalisableText& LossReason() const;
    void OpenNextLevelAfterLosses();
    void ShowButtons(bool next, bool replayWon, bool replayLost) const;

    bool ShowPoGo(); // false where there is none

    OtherGame otherGame;
};
