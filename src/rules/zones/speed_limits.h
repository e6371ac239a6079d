// Stretches of road on which the player's speed is judged.
//
// The limits are in a unit of each class: the speed that the speedometer shows, times the class's own factor. SpeedCollider
// translates the number on a sign, and is what authors use.
#pragma once

#include "engine/core/event.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/running.h"
#include "framework/localisation/localisable.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/notice.h"

#include <climits>

// Of a driver who is too fast: he has to see the sign, and then to brake.
class TimeToBrake
{
public:
    static constexpr float Endless = std::numeric_limits<float>::infinity();
    // To be asked in each step, until he is slow enough. Seconds, without braking and in all.
    bool IsOver(float speed, float late, float most = Endless);
    bool HasBegun() const { return passed > 0; }

private:
    float before = Endless; // the speed in the last step
    float rolled = 0, passed = 0;
};

// How one kind of limit is judged.
struct SpeedRule
{
    float factor;             // by which the shown speed counts
    float late, most;         // seconds to brake: see TimeToBrake
    bool judgesEachVisit;     // else once for the zone's life
    bool isSilentInFreeDrive; // nothing is counted or said there
    bool countsOnlyWithHud;   // where the driver can be told
    bool mayEndLevel;         // where no health is left
};

class SpeedJudge : public Component
{
    COMPONENT(SpeedJudge)

public:
    bool damageReceived = false; // has judged: on this visit, or once and for all
    Event<> OnBreakingLimit;

    static inline Ref<SpeedJudge> current; // the last one whose upper limit the car has come to, and not yet left

    // Allows just what a sign with this number does.
    virtual void Obey(int sign) = 0;

protected:
    explicit SpeedJudge(const SpeedRule& rule) : rule(rule) {}

    // A tenth is forgiven: a driver looks at the road, too.
    int Most(int sign) const;
    int Least(int sign) const;
    void Punish(judge::Rule broken);
    void OnTriggerExit(Collider& other) override;

    struct Limits
    {
        int least = 0, most = INT_MAX;
        bool isForAll = false; // the least one, also behind somebody who is slower
    };

private:
    virtual Limits Allowed() const = 0;
    virtual Notice Reason() const = 0;
    virtual const LocalisableText* Warning() const { return nullptr; } // before it judges, if any

    void OnTriggerStay(Collider& other) override;
    bool StaysTooFast(float shown);

    const SpeedRule& rule;
    TimeToBrake toBrake;
    bool hasWarned = false;
};

// The common limit, and that of a school zone.
class SpeedLimits : public SpeedJudge
{
    COMPONENT(SpeedLimits)

public:
    SpeedLimits();
    void Obey(int sign) override { speedLimit = Most(sign); }

    int speedLimit = 50;
    bool isSchoolSpeedLimit = false;
    LocalisableText reason = LocalisableText::CreateLocalised("Rules.Speed.Exceeded"),
                    schoolLimitText = LocalisableText::CreateLocalised("Rules.Speed.Broken");

private:
    Limits Allowed() const override { return {.most = speedLimit}; }
    Notice Reason() const override { return Notice::Of(isSchoolSpeedLimit ? schoolLimitText : reason); }
};

// Neither too slow nor too fast.
class MinMaxSpeedLimit : public SpeedJudge
{
    COMPONENT(MinMaxSpeedLimit)

public:
    MinMaxSpeedLimit();
    void Obey(int sign) override { maxSpeedLimit = Most(sign); }

    int minSpeedLimit = 30, maxSpeedLimit = 80;
    bool isDontBlockRoad = false;
    LocalisableText reason, blockreason = LocalisableText::CreateLocalised("Rules.DontBlock.Road");

private:
    Limits Allowed() const override { return {minSpeedLimit, maxSpeedLimit, isDontBlockRoad}; }
    Notice Reason() const override { return Notice::Of(isDontBlockRoad ? blockreason : reason); }
};

class MinSpeedLimit : public SpeedJudge
{
    COMPONENT(MinSpeedLimit)

public:
    MinSpeedLimit();
    void Obey(int sign) override { speedLimit = Least(sign); }

    int speedLimit = 50;
    bool slowTraffic = false, isDontBlockRoad = false;
    LocalisableText reason = LocalisableText::CreateLocalised("Rules.Speed.Maintain"),
                    SlowTrafficreason = LocalisableText::CreateLocalised("Rules.SlowTraffic"),
                    Blockreason = LocalisableText::CreateLocalised("Rules.DontBlock.Box");

private:
    Limits Allowed() const override { return {.least = speedLimit, .isForAll = isDontBlockRoad}; }
    Notice Reason() const override;
};

// Judges one visit only.
class MultipleSpeedLimit : public SpeedJudge
{
    COMPONENT(MultipleSpeedLimit)

public:
    MultipleSpeedLimit();
    void Obey(int sign) override { speedLimit = Most(sign); }

    int speedLimit = 0;
    LocalisableText reason;

private:
    Limits Allowed() const override { return {.most = speedLimit}; }
    Notice Reason() const override { return Notice::Of(reason); }
};

// Pays race points for crossing the bridge at the right speed.
class BridgeSpeedLimit : public SpeedJudge
{
    COMPONENT(BridgeSpeedLimit)

public:
    BridgeSpeedLimit();
    void Obey(int sign) override { speedLimit = Most(sign); }

    int speedLimit = 50;
    bool isSpeedMaintained = true; // where a level says no, the drive over the bridge is judged at its end
    LocalisableText ReasonMessage, FollowedReasonMessage;
    LocalisableText WarningMessage; // said first, and then there is a moment to brake. None: it judges at once

private:
    Limits Allowed() const override { return {.most = speedLimit}; }
    Notice Reason() const override { return Notice::InCapitals(ReasonMessage); }
    const LocalisableText* Warning() const override { return WarningMessage.Data.empty() ? nullptr : &WarningMessage; }
    void OnTriggerExit(Collider& other) override;
};

// A speed sign and the zone behind it: one number for both, as drivers read it off the speedometer.
class SpeedCollider : public Component
{
    COMPONENT(SpeedCollider)

public:
    int speed = 50;
    std::string picture = "Speed"; // of the sign's part, before the number
    Ref<MeshRenderer> sign;        // may be none
    Ref<SpeedJudge> SpeedColliders;

private:
    void OnCreate() override;
    void OnEnable() override { engine::Running<SpeedCollider>::Add(*this); }
    void OnDisable() override { engine::Running<SpeedCollider>::Remove(*this); }
};
