#include "play/results/landing_stars.h"

#include "core/state/drive_result.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(LandingStars, stars, pause, landed)

void LandingStars::OnEnable()
{
    for (const auto& star : stars) star->SetActive(false);
    landing = StartRoutine(Land());
}

int LandingStars::Won() const { return std::min<int>(KRVGameConstants::driveResult.currentStarCount, stars.size()); }

Routine LandingStars::Land()
{
    co_await RealSeconds(pause);
    for (int i = 0; i < Won(); ++i)
    {
        stars[i]->SetActive(true);
        co_await RealSeconds(pause);
    }
    landed();
}

bool LandingStars::FinishAny() { return std::ranges::any_of(FindComponents<LandingStars>(), &LandingStars::Finish); }

bool LandingStars::Finish()
{
    if (!landing.IsRunning()) return false;
    landing.Stop();
    for (int i = 0; i < Won(); ++i) stars[i]->SetActive(true);
    landed();
    return true;
}
