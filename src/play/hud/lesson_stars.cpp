#include "play/hud/lesson_stars.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(LessonStars, stars)

void LessonStars::OnStart()
{
    using namespace KRVGameConstants;
    Owner().SetActive(chapterMode != ChapterMode::FreeDrive && gameMode != GameMode::Challenge);
    judge::ruleBroken.Add(this, [this](const judge::Deed&, const Object*) { Show(); });
    Show();
}

void LessonStars::Show() const
{
    const int left = judge::StarsLeft(judge::deeds.size());
    for (int star = 0; star < std::ssize(stars); ++star) stars[star]->SetActive(star < left);
}
