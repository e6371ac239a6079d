// Lets older scenes choose by what older versions noted of each drive. Today's game only keeps these notes.
//
//     "ConditionReferences": [ { "type": "GameConditionDrive", "Note": "citydamage", "Comparison": "GreaterThan", "Value": 2 } ]

#include "core/state/game_constants.h"
#include "framework/actions/game_condition.h"
#include "vehicle/drive/level_controller.h"

class GameConditionDrive : public framework::GameCondition
{
    SCENE_CLASS(GameConditionDrive)

public:
    // By their names in LevelController, GameConstants and GameData. What is true, or has been written, counts 1.
    enum class Notes {
        levelEnd,
        gotHitwithAi,
        notificationTime,
        signaldemage,
        citydamage,
        gamesPlayed,
        levelWon,
        reasonToLose
    };

    Notes Note = Notes::levelEnd;
    framework::GameConditionHelper::ComparisonType Comparison = framework::GameConditionHelper::ComparisonType::Equal;
    int Value = 1;

private:
    bool Evaluate() override { return framework::GameConditionHelper::CompareNumbers(Noted(), Comparison, Value); }
    int Noted() const;
};
SCENE_FIELDS(GameConditionDrive, Note, Comparison, Value)

int GameConditionDrive::Noted() const
{
    const auto level = LevelController::Instance();
    switch (Note)
    {
    case Notes::levelEnd: return LevelController::levelEnd;
    case Notes::gotHitwithAi: return level && level->gotHitwithAi;
    case Notes::notificationTime: return level ? level->notificationTime : 0;
    case Notes::signaldemage: return GameConstants::signaldemage;
    case Notes::citydamage: return GameConstants::citydamage;
    case Notes::gamesPlayed: return GameConstants::gamesPlayed;
    case Notes::levelWon: return GameData::levelWon;
    case Notes::reasonToLose: return !GameData::reasonToLose.empty();
    }
    return 0;
}
