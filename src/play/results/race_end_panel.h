// Closes a race that the player has paid for: tells its prize, and pays more for a video. After a loss the opponent's car
// stands there.
#pragma once

#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "framework/localisation/localisable.h"
#include "garage/catalogue/car_spawner.h"
#include "play/results/other_game.h"

class RaceEndPanel : public Newest<RaceEndPanel>
{
    COMPONENT(RaceEndPanel)

public:
    Ref<InstantiateVehicle> OpponentCarSpawner;
    Ref<Text> CoinsEarnedText, CoinBonusText; // what the race has paid, and what a video would add
    Ref<Object> DoubleCoinCollectButton, DoubleCoinCollected;
    LocalisableText CoinCollectedText;
    int MultipliedCoinAmout = 0; // the bonus that is offered

    int CoinsEarnedAmount() const { return coinsEarnedAmount; }

    // ---- After a loss: how the player may get the car that has won

    Ref<Object> CarPanel, LockedCarPanel, UnlockedCarPanel, WatchButton;
    Ref<Text> CarTitle, NoOfVideos;

    void WatchAdToUnlockCar();
    void GoToGarage();
    void VehicleDriveNow();

    // ---- On

    void WatchAdtoGetMoreCoins();
    void NextRace();
    void OpenLevelSelect() { NextRace(); }
    void OpenHome();
    void OpenMoreGames();
    void OpenFreeGifts();

    Ref<Object> FeedbackPanel;
    void FeedbackButton();

    // ---- Another game, after every so many drives

    Ref<Object> PoGoPanel;
    Ref<Image> pogoRawImage;

    void Pogo() { otherGame.Open(); } // a tap on it
    void PogoClose() { otherGame.Close(); }

    // ---- Raised for those who count what players do

    static inline Event<int> opened;           // with this prize
    static inline Event<int> prizeMultiplied;  // by so many coins more
    static inline Event<> carShown, carTapped; // the one that was faster

private:
    void OnCreate() override;
    void OnStart() override;

    void ShowPrize();
    void GiveMoreCoins();
    void SetupLosePanel();
    void SetCoinsEarnedAmount(int coins);

    void ShowPromotion();

    int coinsEarnedAmount = 0;
    OtherGame otherGame;
};
