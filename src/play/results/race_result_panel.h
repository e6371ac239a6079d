// Closes a race against an opponent: both cars, both scores, the winner, and why. A win may be multiplied for a video.
#pragma once

#include "core/open_screens.h"
#include "framework/game/newest.h"
#include "framework/localisation/localisable.h"
#include "garage/catalogue/car_spawner.h"
#include "play/results/image_fill_animate.h"

class RaceResultPanel : public Newest<RaceResultPanel>
{
    COMPONENT(RaceResultPanel)

public:
    static inline int multiplierType = 2; // of the last offer

    // ---- The two drivers

    Ref<InstantiateVehicle> PlayerCarSpawnPoint, AICarSpawnPoint;
    Ref<Image> PlayerFlag, AIFlag;
    Ref<Image> PlayerScoreFill, AIScoreFill; // each with an ImageFillAnimate
    Color winnerColor, color;                // of the winner's bar, and of the other
    Ref<Object> PlayerScorePanel, AIScorePanel;

    // ---- How it ended

    Ref<Image> CharacterImage;
    Ref<Sprite> teamoneHappy, teamtwoHappy, teamonesad, teamtwosad;
    Ref<Object> winlosePanel, crashPanel;
    Ref<Text> CaptionText, LoseTextMessage;
    Ref<Text> WhyText;                    // by what the winner has won
    Ref<Text> playerParts, opponentParts; // what each score is made of
    LocalisableText PedestrianLoseMessage, AccidentLoseMessage, DamageCarMessage;

    // Its animation calls these, one after the other.
    void SetPlayerScoreFill() const;
    void SetAiScoreFill() const;

    // ---- More coins for a video

    Ref<Object> CoinsMultiplierPanel, CoinsWonPanel, two_X, three_X, watch_vide_button;
    Ref<Text> earnedCoinsText, MultiplyCoinsText;

    void WatchVideoToMultiplyCoin();

    // ---- On. A car that is on offer after a loss stands in carTestPanel.

    Ref<Object> carTestPanel, retryButton, skipButton, NextButton;

    void RestartLevel();
    void RestartInOfferedCar();
    void NextToRaceEnd();
    void SkipButton();
    void OpenLevelSelect();

    // ---- Raised for those who count what players do

    static inline Event<const RaceResultPanel&> opened; // with the result and the offer
    static inline Event<std::string_view> left;         // by its button "next", "skip", "restart" or "car"
    bool IsCrash() const;                               // rather than beaten

private:
    void OnCreate() override;
    void OnStart() override;

    void ShowWhoWon();
    void SayWhy();
    const LocalisableText& CrashMessage() const;
    void OfferCoins();
    void GiveMultipledCoins();
};
