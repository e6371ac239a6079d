#include "play/level/exam_pages.h"

#include "engine/core/field_types.h"
#include "rules/instructor/patience.h"
#include "rules/scenery/on_the_way.h"

SCENE_FIELDS(ExamPages, pages, page, sign, sentence)
SCENE_NEEDS(ExamPages, pages, page, sign, sentence)

void ExamPages::OnCreate()
{
    const auto* examiner = FindComponent<Patience>();
    if (examiner && examiner->IsExaminer())
        for (const OwnSign* situation : FindComponents<OwnSign>())
        {
            sign->sprite = situation->sign;
            sentence->SetText(situation->asks.GetValue());
            pages->tutorialPages.push_back(Instantiate(*page, page->Parent()));
        }
    Owner().SetActive(!pages->tutorialPages.empty());
}
