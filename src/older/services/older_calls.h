// What older scenes could ask of the services, and nothing of today's game does.
#pragma once

#include "framework/game/newest.h"

#include <string>

namespace GameServicesHelper
{
// Tells the player what keeps him from it; with achievements, their list opens afterwards.
void SignIn(bool achSignal);
void authenticationFailedEvent(const std::string& error);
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

class LoadOldCareerdata : public framework::Newest<LoadOldCareerdata>
{
    COMPONENT(LoadOldCareerdata)

public:
    void LoadCareerData(); // counts the races in the career of an older save
};
