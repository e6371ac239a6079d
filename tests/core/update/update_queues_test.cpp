#include "core/update/core_mono_beh.h"
#include "support/engine_test.h"

namespace
{

std::string calls; // the name of each behaviour that was called, in order

class Behaviour : public CoreMonoBeh
{
    COMPONENT(Behaviour)

public:
    static inline LoopUpdateSettings update, gameplay, fixed; // of the next one
    bool fails = false;

private:
    void CoreInitSetup() override
    {
        UM_SETTINGS_UPDATE = update;
        UM_SETTINGS_GAMEPLAYUPDATE = gameplay;
        UM_SETTINGS_FIXEDUPDATE = fixed;
    }
    void CoreUpdate() override
    {
        calls += Owner().name;
        if (fails) throw std::runtime_error("out of fuel");
    }
    void CoreGameplayUpdate() override { calls += Owner().name + "g"; }
    void CoreFixedUpdate() override { calls += Owner().name + "f"; }
};

class UpdateQueuesTest : public EngineTest
{
protected:
    UpdateQueuesTest() { Behaviour::update = Behaviour::gameplay = Behaviour::fixed = {}; }

    Behaviour& Add(const std::string& name, LoopUpdateSettings update)
    {
        Behaviour::update = update;
        return CreateObject(name).Add<Behaviour>();
    }
    std::string CallsOfAFrame()
    {
        calls.clear();
        Frames(1);
        return calls;
    }
};

}

TEST_F(UpdateQueuesTest, RunInTheirOrderWhoeverIsSwitchedOffOrFails)
{
    Behaviour& walker = Add("W", {204, true, true});
    Behaviour& car = Add("C", {150, true, true});
    Add("S", {201, false, true}).SetEnabled(false);
    Add("D", {150, true, true});
    Add("idle", {});
    EXPECT_EQ(CallsOfAFrame(), "CDSW");

    car.SetEnabled(false);
    EXPECT_EQ(CallsOfAFrame(), "DSW");
    car.SetEnabled(true);
    car.fails = true;
    {
        log::Capture log;
        EXPECT_EQ(CallsOfAFrame(), "CDSW");
        EXPECT_EQ(CallsOfAFrame(), "CDSW");
        EXPECT_EQ(log.Count(log::Level::Error), 2);
    }
    Destroy(&walker);
    Destroy(&Add("brief", {1, true, true}).Owner());
    Frames(1);
    EXPECT_EQ(CallsOfAFrame(), "CDS");
}

TEST_F(UpdateQueuesTest, TheFixedQueueComesFirstAndInTheOrderOfJoining)
{
    Behaviour::fixed = {32, true, true};
    Behaviour::gameplay = {9, true, true};
    Add("A", {128, true, true});
    Behaviour::fixed = {1, true, true};
    Behaviour::gameplay = {8, true, true};
    Add("B", {128, true, true});
    EXPECT_EQ(CallsOfAFrame(), "AfBfABBgAg");
}
