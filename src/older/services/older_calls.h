// What older scenes could ask of the services, and nothing of today's game does.
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "framework/game/newest.h"

#include <string>

namespace GameServicesHelper
{
// Tells the player what keeps him from it; with achievements, their list opens afterwards.
// The last two change nothing any more.
void SignIn(bool achSignal, bool trigFlurry = false, const std::string& flurryProp = "");
void SignInHandler(bool achSignal, int button); // of the alert that he is offline
void SignInHandlerNew(int button);              // of the one that asks for an update, which a desktop doesn't have
void AuthHandle(bool signedIn);
void authenticationSucceededEvent();
void authenticationFailedEvent(const std::string& error);
inline void AchievementUnlockHandler(bool) {}
}

// A store's own question for a rating: no store sells this game.
namespace NativeReviewRequest
{
inline void RequestReview() {}
}

namespace KRVFirebaseEventsManager
{
void RvRetention(int count); // of rewarded videos: told at 5, at 10, and from there on at every tenth up to a hundred
}

// "iphone se" for "iPhone8,4"; "unknown" for what isn't in the list.
std::string GetSimplifiedDeviceName(const std::string& model);

// Above all else while a new player waits for the first download: the window of its size, and then that of the download.
class CanvasGroupHandler : public Component
{
    COMPONENT(CanvasGroupHandler)

public:
    void SetAlpha();
};

// Asks whether a download is to stop: for templates that want to find the last one.
class ShowDownloadCancelPopup : public DialogInstance
{
    COMPONENT(ShowDownloadCancelPopup)

public:
    static inline Ref<ShowDownloadCancelPopup> instance;

private:
    void OnCreate() override;
};

class LoadOldCareerdata : public framework::Newest<LoadOldCareerdata>
{
    COMPONENT(LoadOldCareerdata)

public:
    void LoadCareerData(); // counts the races in the career of an older save
};
