// Parts of older menus.
#pragma once

#include "ui/promotion/feedback_script.h"

// Hides what costs coins from a player who can't pay a free drive.
class CheckCoinsAvailability : public Component
{
    COMPONENT(CheckCoinsAvailability)

public:
    std::vector<Ref<Object>> objs;

private:
    void OnEnable() override;
};

// A button that is gone as soon as it would be seen.
class ChallengeButtonHandler : public Component
{
    COMPONENT(ChallengeButtonHandler)

public:
    void ActivateChallengeLevelPopup() {}

private:
    void OnStart() override { Owner().SetActive(false); }
};

// The form of older level ends. It keeps what is written in it until it is sent.
class FeedbackScript : public FeedbackScript_TMP
{
    COMPONENT(FeedbackScript)

private:
    void Hide() override;
    void Count(const char* button) const override;
};
