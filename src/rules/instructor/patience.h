// What a lesson teaches has to be done: breaking that rule is forgiven once, and then ends the lesson. Other
// mistakes only cost stars. The world stands still while the player reads what was wrong; then the car stands before that place
// again. An exam, which minds every rule, only counts.
#pragma once

#include "city/road_graph.h"
#include "rules/zones/judge.h"

class Patience : public Component
{
    COMPONENT(Patience)

public:
    judge::Rule rule = judge::Rule::Any;
    Ref<Object> about; // the situation or the sign of the lesson: only what is broken there counts. None: everything
    int mistakes = 2;  // with so many the lesson is lost
    // Without a situation the player tries again so many metres before the mistake. A turn is judged behind its corner.
    float back = 60;
    std::vector<Ref<Object>> others; // of the level, which the player meets there: they come again too

    static inline bool isGone = false; // this is how the level was lost

    bool IsExaminer() const { return !about && rule == judge::Rule::Any; }

private:
    void OnCreate() override;
    void OnFrame() override;
    void Hear(const judge::Deed& deed, const Object* where);
    int AllMade() const;

    void Explain(const judge::Deed& deed, void (Patience::*then)());
    void TryAgain();
    void Keep(Object& thing);
    void SetUpAgain();
    bool PutBack(Vector3 before, float metres) const;
    void Lose();

    std::vector<city::LanePlace> way; // that the player has come, as far as the car kept to its lane
    struct Kept
    {
        Ref<Object> thing, spare; // as it was
    };
    std::vector<Kept> kept;
    judge::Rule broken = judge::Rule::Any;
    Ref<Object> zone; // that has judged it
    int made = 0;
    size_t counted = 0; // the number of the last deed
};
