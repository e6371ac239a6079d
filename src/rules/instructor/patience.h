// What a lesson teaches has to be done: breaking that rule, or erring in any of the lesson's situations, is forgiven once, and
// then ends the lesson. Other mistakes only cost stars. The world stands still while the player reads what was wrong; then the
// car stands before that place again. An exam, which minds every rule, only counts.
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "rules/zones/judge.h"

class Patience : public Component
{
    COMPONENT(Patience)

public:
    judge::Rule rule = judge::Rule::Any;
    // The situation or the sign of the lesson: what is broken there or in another situation counts. None: everything.
    Ref<Object> about;
    int mistakes = 2; // with so many the lesson is lost
    // The player tries again so many metres before the situation begins; without one, before the mistake, for a turn is
    // judged behind its corner. 0: 25 or 60. Where a stop line would be next to the car it stands farther back.
    float back = 0;
    LocalisableText praise;          // for the result, which names it first; none: what is said behind the situation
    std::vector<Ref<Object>> others; // of the level, which the player meets there: they come again too
    Ref<Object> leader;              // a car that drives before the player, and does so again

    // Nothing was broken, but he has missed the turn, say: he reads why, and tries again. It costs nothing.
    void Repeat(const char* advice, Object& where);

    bool IsExaminer() const { return !about && rule == judge::Rule::Any; }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void Hear(const judge::Deed& deed, const Object* where);
    void Praise() const;
    bool IsLesson(const judge::Deed& deed, const Object* where) const;
    int AllMade() const;

    void Explain(const judge::Deed& deed, void (Patience::*then)(), const char* dialog = "LessonMistake");
    bool IsAtGoal() const;
    void TryAgain();
    void Keep(Object& thing);
    void SetUpAgain();
    void BringLeader();
    void HoldLeader(bool stands);
    void Lose();

    struct Kept
    {
        Ref<Object> thing, spare; // as it was
    };
    std::vector<Kept> kept;
    judge::Rule broken = judge::Rule::Any;
    Ref<Object> zone; // that has judged it
    std::string told; // of it
    int made = 0;
    Ref<framework::DialogInstance> card; // that explains it
    bool isExplaining = false;           // since the last frame
    size_t heard = 0, counted = 0;       // the numbers of the last deed, and of the last one against the lesson
    bool costsStar = false;              // which hasn't been said yet
};

// On a text of the card before a lesson: only for those that forgive what they are about once.
class ForgivesOnce : public Component
{
    COMPONENT(ForgivesOnce)

public:
    std::string extremeKey; // the key of its text in extreme lessons, which also end with the first crash

private:
    void OnCreate() override;
};
