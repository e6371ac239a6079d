// The level end that counts the player's coins up, from what he had before the drive. "LevelEnd" is its scene.
#pragma once

#include "older/levels/drives.h"
#include "older/levels/level_menu.h"
#include "play/results/other_game.h"
#include "play/results/ways_on.h"

namespace KRVGameConstants
{
inline bool isIntroXPAnimPlayed = false; // the experience has been counted up on this level end
}

class GameOverHandler : public LevelMenu
{
    COMPONENT(GameOverHandler)

public:
    static inline Ref<GameOverHandler> _inst; // the first one

    // ---- How it ended

    Ref<Text> LevelStatusText, coinsEarnedText, bonusEarnedText, rewardText;
    Ref<Object> damagedText;
    std::vector<Ref<Object>> star; // three, with an Image each
    Ref<Sprite> StarON, StarOff;

    int score = 0;             // coins, as they are shown while they count up
    bool coinsUpdated = false; // they have
    int duration = 3;          // seconds

    // ---- The way on. What the first three lead to, the scene says.

    Ref<Object> nextButton; // enough losses in a row open it
    void OpenLevelSelect();
    void OpenChapterSelect();
    void OpenNextLevel();
    void Replay();
    void Garage(); // a finger that was still driving opens none
    void PlayNext() { older_drives::Next(); }
    void OpenLevels() { scenes::Load(older_drives::levelSelect); }

    // ---- What it offers

    std::vector<Ref<Object>> objectsToHideForFreeDrive;
    Ref<Object> freeDriveButtonsPanel; // after a free drive
    Ref<Object> coinsMultiplierButton; // after a win: a video pays its coins once more
    void DoubleCoins();
    Ref<Object> giftButton; // in the first month
    void OpenGifts() { results::OpenFreeGifts("level_end"); }

    Ref<Object> FreeDrivePopUp; // once the player has the stars for it
    int starsForFreeDrive = 15;
    void DriveNowFreeDrive();
    HidesPopup LaterFreeDrive{FreeDrivePopUp};

    Ref<Object> RateUSButton, RateUsPanel, FeedbackPanel;
    void RateUs();
    void RateUsNow();
    HidesPopup RateUsLater{RateUsPanel};
    void FeedbackButton() { results::OpenFeedback(*FeedbackPanel); }

    Ref<Image> pogoRawImage; // leads to another game
    std::string pogoClickURL;
    void Pogo() { otherGame.Open(); }

    // ---- For others

    std::string GetDuration() const; // since the scene came, for statistics: "31 - 60"
    static std::unique_ptr<Sprite> GetSpriteFromResources(const std::string& name);

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    Routine CountTo(int target);
    void ShowWin();
    void ShowLoss();
    void OfferMore();
    void PayAgain();
    void WriteCoins(int coins) const;

    OtherGame otherGame;
};
