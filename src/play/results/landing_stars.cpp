#include "play/results/landing_stars.h"

#include "core/state/run.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(LandingStars, stars, pause, landed)

void LandingStars::OnEnable()
{
    for (const auto& star : stars) star->SetActive(false);
    StartRoutine(Land());
}

Routine LandingStars::Land()
{
    co_await RealSeconds(pause);
    for (size_t i = 0; i < stars.size() && static_cast<int>(i) < KRVGameConstants::driveResult.currentStarCount; ++i)
    {
        stars[i]->SetActive(true);
        co_await RealSeconds(pause);
    }
    landed();
}
