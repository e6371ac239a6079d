// The level end with a panel each for what was won, lost or raced, whose way on leads through the worlds in their old order.
// "LevelEnd_Worlds" is its scene.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/localisation/localisable.h"
#include "play/results/other_game.h"

class GameOverManager : public Component
{
    COMPONENT(GameOverManager)

public:
    static inline Ref<GameOverManager> instance; // the first one

    // ---- How it ended

    Ref<Object> WinPanel, LosePanel, MultiplayerPanel;
    Ref<Text> WinStarText, WinMessageText, LoseText;
    std::vector<LocalisableText> WinStarMessages = std::vector<LocalisableText>(3),
                                 WinMessages = WinStarMessages; // for one star, two and three
    LocalisableText LoseMessage, FreeDriveLoseMessage, PedestrainLoseMessage, TrainsLoseMessage, RunWayRampLoseMessage;

    // ---- The way on

    Ref<Button> NextLevelButton, ReplayLevelWin, ReplayLevelLoseButton;
    LocalisableText NextLevelButtonText, ContinueButtonText; // for the first; the second at the end of a world
    void NextLevel();
    void Replay();
    void OpenLevelSelect();
    void OpenHome();
    void OpenMoreGames();
    void OpenFreeGifts();

    Ref<Object> FeedbackPanel;
    void FeedbackButton();

    // ---- Another game, every so many drives

    Ref<Object> PoGoPanel;
    Ref<Image> pogoRawImage;
    Ref<Text> pogoButtonText;
    std::string pogoClickURL, pogoType;
    void LoadPoGo();
    void Pogo() { otherGame.Open(); }
    void PogoClose();

private:
    void OnCreate() override;
    void OnStart() override;
    void ShowWin();
    void ShowLoss();
    void ShowButtons(bool next, bool replayWon, bool replayLost) const;
    void PlayNextWorld();

    OtherGame otherGame;
};
