#include "play/results/driving_licence.h"

#include "core/once.h"
#include "core/state/cars.h"
#include "core/state/city_level.h"
#include "engine/core/field_types.h"
#include "garage/catalogue/packaged_car.h"
#include "levels/level_data_manager.h"

SCENE_FIELDS(DrivingLicence, lessons, stars, car, passed, master)
SCENE_NEEDS(DrivingLicence, lessons, stars, car, passed, master)

namespace
{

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

bool IsCareerDone()
{
    const Career career = DoneCareer();
    return career.lessons > 0 && career.won == career.lessons;
}

// Perhaps a while ago, in an older version.
bool HasPassedTest()
{
    const auto isPassedTest = [](const auto& level) {
        const auto* lesson = dynamic_cast<const CampusLevel*>(level.get());
        return lesson && lesson->isExam && lesson->StarsWon() > 0;
    };
    const auto lessons = ManagerOf<Level>();
    return lessons && std::ranges::any_of(lessons->Items, isPassedTest);
}

}

void DrivingLicence::ShowIfEarned()
{
    const bool isForTest = HasPassedTest() && Once("driving_test"),
               isForAll = IsCareerDone() && Once("driving_licence");
    if (!isForTest && !isForAll) return;
    passed->SetActive(!isForAll);
    master->SetActive(isForAll);
    Owner().SetActive(true);
}

void DrivingLicence::OnEnable()
{
    constexpr int StarsOfALesson = 3;
    const Career career = DoneCareer();
    lessons->SetText(fmt::format("{}/{}", career.won, career.lessons));
    stars->SetText(fmt::format("{}/{}", career.stars, career.lessons * StarsOfALesson));
    car->Show(AtHand(KRVGameConstants::CurrentCar).id);
}
