#include "play/results/driving_licence.h"

#include "core/once.h"
#include "core/state/cars.h"
#include "engine/core/field_types.h"
#include "garage/catalogue/packaged_car.h"
#include "levels/level_data_manager.h"

SCENE_FIELDS(DrivingLicence, lessons, stars, car)
SCENE_NEEDS(DrivingLicence, lessons, stars, car)

namespace
{

constexpr const char* Given = "driving_licence";

struct Career
{
    int won = 0, lessons = 0, stars = 0;
};
Career DoneCareer()
{
    const auto levels = LevelDataManager::Instance();
    Career career;
    for (int i = 0; levels && i <= static_cast<int>(CAMPUSDIFFICULTY::EXPERT); ++i)
    {
        const auto difficulty = static_cast<CAMPUSDIFFICULTY>(i);
        career.won += levels->GetTotalLevelsWonForDifficulty(difficulty);
        career.lessons += levels->GetTotalLevelsForDifficulty(difficulty);
        career.stars += levels->GetTotalStarsWonForDifficulty(difficulty);
    }
    return career;
}

}

bool DrivingLicence::IsEarned()
{
    const Career career = DoneCareer();
    return career.lessons > 0 && career.won == career.lessons && !WasOnce(Given);
}

void DrivingLicence::Show()
{
    if (Once(Given)) Owner().SetActive(true);
}

void DrivingLicence::OnEnable()
{
    constexpr int StarsOfALesson = 3;
    const Career career = DoneCareer();
    lessons->SetText(fmt::format("{}/{}", career.won, career.lessons));
    stars->SetText(fmt::format("{}/{}", career.stars, career.lessons * StarsOfALesson));
    car->Show(AtHand(KRVGameConstants::CurrentCar).id);
}
