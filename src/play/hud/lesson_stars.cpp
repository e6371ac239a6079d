#include "play/hud/lesson_stars.h"

#include "engine/core/field_types.h"
#include "play/kinds/drive_kind.h"
#include "rules/zones/judge.h"

SCENE_FIELDS(LessonStars, stars)

void LessonStars::OnStart()
{
    Owner().SetActive(ThisDrive().isLesson);
    judge::ruleBroken.Add(this, [this](const judge::Deed&, const Object*) { Show(); });
    Show();
}

void LessonStars::Show() const
{
    const int left = judge::StarsLeft(judge::deeds.size());
    for (int star = 0; star < std::ssize(stars); ++star) stars[star]->SetActive(star < left);
}
