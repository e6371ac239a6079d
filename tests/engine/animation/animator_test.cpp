#include "engine/animation/animator.h"
#include "engine/ui/group.h"
#include "support/engine_test.h"

using namespace engine;

namespace
{

std::string story; // what the controller has told, in order

class Drum : public Component
{
    COMPONENT(Drum)

public:
    void Beat(int times) { story += "beat" + std::to_string(times) + " "; }
};
SCENE_OPERATIONS(Drum, Beat)

class StateWitness : public StateBehaviour
{
    SCENE_CLASS(StateWitness)

public:
    std::string name;
    void OnEnter(Animator&) override { story += "+" + name + " "; }
    void OnUpdate(Animator&) override { ++updates; }
    void OnExit(Animator&) override { story += "-" + name + " "; }
    static inline int updates = 0;
};
SCENE_FIELDS(StateWitness, name)

class AnimatorTest : public AssetTest
{
protected:
    AnimatorTest() { story.clear(); }

    // An object "Man" with an "Arm", animated by a controller with these states.
    Animator& Add(const std::string& states, const std::string& more = "")
    {
        Write("resources/Man.asset.json",
              "{\"type\": \"AnimatorController\", \"states\": [" + states + "]" + more + "}");
        man = &CreateObject("Man");
        man->SetActive(false);
        arm = &CreateObject("Arm", man);
        arm->Add<engine::Group>().opacity = 0.5f;
        arm->Add<Drum>();
        man->Add<Drum>();
        auto& animator = man->Add<Animator>();
        animator.controller = resources::Load<AnimatorController>("Man");
        man->SetActive(true);
        return animator;
    }
    float Height() const { return arm->LocalPosition().y; }

    Object *man = nullptr, *arm = nullptr;
};

constexpr auto Lift = R"({"name": "Lift", "tracks": {"Arm/position": [[0, [0, 0, 0]], [1, [0, 10, 0]]]}})";

}

TEST_F(AnimatorTest, MovesFieldsOfEveryKind)
{
    Add(R"({"name": "Wave", "tracks": {
        "Arm/rotation": [[0, [0, 0, 0]], [1, [0, 350, 0]]],
        "Arm/scale": [[0, 1], [1, 3, "In"]],
        "Arm/Group.opacity": [[0.5, 0], [1, 1]],
        "Arm/Group.interactable": [[0, true], [0.8, false]],
        "Arm/Drum.beat": [[0, 1]], "Leg/position": [[0, [0, 0, 0]]] }})");
    const auto* group = arm->Get<engine::Group>();
    Seconds(0.5f);
    EXPECT_NEAR(arm->LocalAngles().y, 175, 0.1f);
    EXPECT_NEAR(arm->LocalScale().x, 1.5f, 0.01f);
    EXPECT_NEAR(group->opacity, 0, 0.01f);
    Seconds(0.25f);
    EXPECT_NEAR(group->opacity, 0.5f, 0.05f);
    EXPECT_TRUE(group->interactable);
    Seconds(0.1f);
    EXPECT_FALSE(group->interactable);
}

TEST_F(AnimatorTest, ParametersLeadFromStateToState)
{
    Animator& animator = Add(R"(
        {"name": "Wait", "behaviours": [{"type": "StateWitness", "name": "wait"}],
         "next": [{"to": "Walk", "when": "Enter and Speed > 0.5"}]},
        {"name": "Walk", "loop": true, "tracks": {"Arm/position": [[0, [0, 0, 0]], [1, [0, 10, 0]]]},
         "next": [{"to": "Sit", "when": "!Enter", "after": 1.5, "blend": 0.5}]},
        {"name": "Sit", "length": 0.4, "next": [{"to": "Wait"}]},
        {"name": "Jump"})",
                             R"(, "always": [{"to": "Jump", "when": "Hop"}], "parameters": {"Speed": 1})");
    arm->SetLocalPosition({0, 2, 0});
    Seconds(0.2f);
    EXPECT_EQ(animator.State(), "Wait");
    animator.SetFloat("Speed", 0.2f);
    animator.SetBool("Enter", true);
    Seconds(0.2f);
    EXPECT_EQ(animator.State(), "Wait");
    animator.SetFloat("Speed", 0.7f);
    Frames(1);
    EXPECT_EQ(animator.State(), "Walk");
    EXPECT_EQ(story, "+wait -wait ");

    animator.SetBool("Enter", false);
    Seconds(1.44f); // a loop and a bit
    EXPECT_EQ(animator.State(), "Walk");
    EXPECT_NEAR(Height(), 4.4f, 0.3f);
    Seconds(0.1f);
    EXPECT_EQ(animator.State(), "Sit"); // glides back to where the arm was at first
    Seconds(0.2f);
    EXPECT_NEAR(Height(), 3, 1);
    Seconds(0.3f);
    EXPECT_EQ(animator.State(), "Wait");

    animator.SetTrigger("Hop");
    Frames(2);
    EXPECT_EQ(animator.State(), "Jump");
    animator.Play("Wait");
    Seconds(0.5f);
    EXPECT_EQ(animator.State(), "Wait"); // the trigger has done its work
}

TEST_F(AnimatorTest, ShowingBeginsAgain)
{
    Animator& animator = Add(Lift);
    Seconds(2);
    EXPECT_TRUE(animator.HasEnded());
    EXPECT_NEAR(Height(), 10, 0.01f);
    arm->SetLocalPosition({0, 77, 0}); // an ended animation leaves it alone
    Frames(2);
    EXPECT_EQ(Height(), 77);

    man->SetActive(false);
    man->SetActive(true);
    EXPECT_EQ(Height(), 0); // before it can be seen
    Seconds(0.5f);
    EXPECT_NEAR(Height(), 5, 0.3f);
    animator.SetEnabled(false);
    Seconds(0.5f);
    EXPECT_NEAR(Height(), 5, 0.3f);
    animator.SetEnabled(true);
    EXPECT_EQ(Height(), 0);
}

TEST_F(AnimatorTest, CallsOperationsOnTheWay)
{
    Animator& animator = Add(R"(
        {"name": "Play", "loop": true, "length": 1, "notices": [
            {"at": 0, "call": "Drum.Beat", "with": 1}, {"at": 0.5, "target": "Arm", "call": "Drum.Beat", "with": 2},
            {"at": 1, "call": "Drum.Beat", "with": 3}, {"at": 0.7, "call": "Animator.Play", "with": "End"}]},
        {"name": "End", "notices": [{"at": 0.2, "call": "Object.Destroy"}], "length": 5,
         "behaviours": [{"type": "StateWitness", "name": "end"}]})");
    Seconds(0.6f);
    EXPECT_EQ(story, "beat1 beat2 ");
    Seconds(0.2f);
    EXPECT_EQ(animator.State(), "End");
    Ref<Object> there = man;
    Seconds(0.3f);
    EXPECT_FALSE(there);
    EXPECT_EQ(story, "beat1 beat2 +end ");
}

TEST_F(AnimatorTest, StopsWhenItsControllerIsTakenAwayByWhoHearsOfIt)
{
    Animator& animator = Add(Lift);
    animator.entered.Add(&animator, [&](const std::string&) {
        animator.controller = nullptr;
        animator.Rewind();
    });
    Frames(2);
    EXPECT_EQ(animator.State(), "");
}

TEST_F(AnimatorTest, LoopsInOneLongFrame)
{
    Add(R"({"name": "Play", "loop": true, "length": 0.1, "notices": [{"at": 0.1, "call": "Drum.Beat", "with": 1}]})");
    runtime->Frame(0.32f);
    EXPECT_EQ(story, "beat1 beat1 beat1 ");
}

TEST_F(AnimatorTest, MayGoOnWhileTheGameStandsStill)
{
    Animator& animator = Add(Lift);
    time::Hold(animator, 0);
    Seconds(0.5f);
    EXPECT_EQ(Height(), 0);
    animator.realTime = true;
    animator.speed = 0.5f;
    Seconds(1);
    EXPECT_NEAR(Height(), 5, 0.3f);
}

TEST_F(AnimatorTest, NamesWhatIsWrong)
{
    log::Capture log;
    Add(R"({"name": "A", "tracks": {"Leg/position": [[0, [0, 0, 0]]], "Drum.sound": [[0, 1]], "Arm/position": [[0, "up"]]},
            "notices": [{"at": 0, "call": "Drum.Sing"}], "next": [{"to": "B"}, {"to": "A", "when": "1 +"},
                {"to": "A", "when": "Speed > ."}]})");
    Frames(3);
    for (const char* part : {"Leg/position", "Drum.sound", "Arm/position", "Drum.Sing", "\"B\"", "when"})
        EXPECT_TRUE(log.Contains(part)) << part;
}

TEST(Ease, EveryWayLeadsFromStartToEnd)
{
    for (int i = 0; i <= static_cast<int>(Ease::Hold); ++i)
    {
        const auto ease = static_cast<Ease>(i);
        EXPECT_NEAR(Eased(ease, 0), 0, 1e-5f) << i;
        EXPECT_NEAR(Eased(ease, 1), 1, 1e-5f) << i;
        if (ease == Ease::Hold) continue;
        for (float t = 0; t < 1; t += 0.01f)
            EXPECT_NEAR(Eased(ease, t), Eased(ease, t + 0.01f), 0.06f) << i << " " << t;
    }
}
