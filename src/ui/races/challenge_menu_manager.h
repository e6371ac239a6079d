// The tab of the challenges: the next race, or what has to be won first.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "framework/localisation/localisable.h"
#include "races/race_displays.h"

class ChallengeMenuManager : public Newest<ChallengeMenuManager>
{
    COMPONENT(ChallengeMenuManager)

public:
    static inline std::string sourceFromScreen = "home"; // as it is told

    Ref<Image> CharacterImage;
    Ref<Sprite> teamoneHappy, teamtwoHappy; // by the instructors that the player has chosen
    Ref<Object> LevelsRequiredPanel, LevelRulesPanel;
    Ref<Text> Levelsrequiredtext, HeadertextLocked, HeaderTextUnlocked, RewardAmount, LevelName;
    Ref<RaceSigns> Signs; // may be none
    LocalisableText lockedText, lockedTextFirstLevel, unlockedText;
    int levelNumbertoLoad = 0; // the race that is offered

    void ChallengePopup(); // shows how things stand
    void StartLevel();
    void CloseChallengeMenu();
    void WatchVideoToUnlockChallege();
    void WatchAdForRetry();

    static inline Event<int> shown; // the race that is offered; 0: something has to be won first
    static inline Event<int> chosen, openedByVideo;
    static inline Event<> wantsVideo;

private:
    void OnStart() override;

    void OfferRace();
    void SetLocalisedTexts();
    void UnlockNextChallenge();
    void RestartLevel() const;
    void AskForVideo(std::function<void()> rewarded);
};

// On an image: a race is open, and its tab is not.
class ChallengeBlip : public Component
{
    COMPONENT(ChallengeBlip)

private:
    void OnFrame() override;
};
