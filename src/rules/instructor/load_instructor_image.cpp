#include "rules/instructor/load_instructor_image.h"

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"
#include "vehicle/characters/person.h"

SCENE_FIELDS(Instructor, Name, Happy, Stern, Calm, Figure)
SCENE_FIELDS(InstructorGroup, GroupName, Instructors)
SCENE_FIELDS(InstructorData, InstructorGroups)
SCENE_FIELDS(LoadInstructorImage, showHappy, InstructorImage, instructorData)
SCENE_NEEDS(LoadInstructorImage, instructorData)
SCENE_FIELDS(InstructorFigure, instructorData)
SCENE_NEEDS(InstructorFigure, instructorData)

const Instructor* InstructorData::Chosen() const
{
    constexpr int LastOfFirstLevels = 36, LastOfNextLevels = 104;
    const int level = KRVGameConstants::LastPlayedLevelNo;
    const size_t group = KRVGameConstants::SelectedInstructorGroup.Get();
    const size_t band = (level > LastOfFirstLevels) + (level > LastOfNextLevels);
    if (group >= InstructorGroups.size() || band >= InstructorGroups[group].Instructors.size()) return nullptr;
    return &InstructorGroups[group].Instructors[band];
}

void LoadInstructorImage::SetProperInstructorMood()
{
    if (!InstructorImage) InstructorImage = Get<Image>();
    const Instructor* instructor = instructorData->Chosen();
    if (!instructor) return;
    const Mood mood = showHappy ? Mood::Happy : KRVGameConstants::SelectedInstructorMood.Get();
    InstructorImage->sprite = mood == Mood::Happy  ? instructor->Happy
                              : mood == Mood::Calm ? instructor->Calm
                                                   : instructor->Stern;
}

void InstructorFigure::OnCreate()
{
    const Instructor* instructor = instructorData->Chosen();
    if (instructor && instructor->Figure) Get<Person>()->LookLike(instructor->Figure);
}
