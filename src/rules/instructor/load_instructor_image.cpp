#include "rules/instructor/load_instructor_image.h"

#include "core/state/progress.h"
#include "core/state/settings.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(Instructor, Name, Happy, Stern, Calm)
SCENE_FIELDS(InstructorGroup, GroupName, Instructors)
SCENE_FIELDS(InstructorData, InstructorGroups)
SCENE_FIELDS(LoadInstructorImage, showHappy, InstructorImage, instructorData)
SCENE_NEEDS(LoadInstructorImage, instructorData)

const Instructor* InstructorData::Find(int group, int index) const
{
    if (group < 0 || group >= static_cast<int>(InstructorGroups.size())) return nullptr;
    const std::vector<Instructor>& instructors = InstructorGroups[group].Instructors;
    return index < static_cast<int>(instructors.size()) ? &instructors[index] : nullptr;
}

void LoadInstructorImage::SetProperInstructorMood()
{
    constexpr int LastOfFirstLevels = 36, LastOfNextLevels = 104;
    if (!InstructorImage) InstructorImage = Get<Image>();
    const int level = KRVGameConstants::LastPlayedLevelNo;
    const int band = (level > LastOfFirstLevels) + (level > LastOfNextLevels);
    const Instructor* instructor = instructorData->Find(KRVGameConstants::SelectedInstructorGroup, band);
    if (!instructor) return;
    const std::string mood = showHappy ? "Happy" : KRVGameConstants::SelectedInstructorMood.Get();
    InstructorImage->sprite = mood == "Happy"  ? instructor->Happy
                              : mood == "Calm" ? instructor->Calm
                                               : instructor->Stern;
}
