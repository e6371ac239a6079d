// Asks the player for a rating, and opens the store's page for it.
#pragma once

#include "engine/core/component.h"
#include "engine/storage/stored.h"

namespace framework
{

namespace GameFeedback
{

inline Stored<bool> HasRated{"HasRated", false}, HasAskedToRate{"HasAskedToRate", false};

void GameFeedbackAssumeTheyLike();
void GameFeedbackAssumeTheyLikeOptional(); // with "later", which asks again after some more levels
void GameFeedbackUnsureIfTheyLike();       // Yes leads to the rating, No to a thank you
void OpenRatingPage();
void Reset();

}

// For buttons and events of a scene.
class ShowGameFeedback : public Component
{
    COMPONENT(ShowGameFeedback)

public:
    void GameFeedbackAssumeTheyLike() { GameFeedback::GameFeedbackAssumeTheyLike(); }
    void GameFeedbackUnsureIfTheyLike() { GameFeedback::GameFeedbackUnsureIfTheyLike(); }
};

}
