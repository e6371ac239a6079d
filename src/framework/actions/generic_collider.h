// The collision components of old scenes, each with one effect on every entry and stay. New scenes use
// CollisionHandler.
#pragma once

#include "framework/actions/contact_reaction.h"

#include <vector>

namespace engine
{
class Sound;
}

namespace framework
{

class GenericCollider : public ContactReaction
{
    COMPONENT(GenericCollider)

public:
    struct TriggerData
    {
        Ref<Object> InstantiatePrefab; // copied to the place of the component
        Ref<Sound> AudioClip;
        std::vector<Ref<Object>> EnableGameObjects, DisableGameObjects;
        SceneObjectEvent Callback; // the other object
    };
    TriggerData Enter, Within, Exit;

private:
    virtual void Affect() {}

    void OnCreate() override;
    void EnterOccurred(Object& other) override;
    void StayOccurred(Object& other) override;
    void ExitOccurred(Object& other) override { Run(Exit, other); }
    void Run(const TriggerData& data, Object& other) const;
};

class CoinCollider : public GenericCollider
{
    COMPONENT(CoinCollider)

public:
    int CoinChange = 1;
    bool ChangePlayerCoins = true, ChangeLevelCoins = true;

private:
    void Affect() override;
};

class PointsCollider : public GenericCollider
{
    COMPONENT(PointsCollider)

public:
    int PointsChange = 1;
    bool ChangePlayerPoints = true, ChangeLevelPoints = true;

private:
    void Affect() override;
};

class HealthCollider : public GenericCollider
{
    COMPONENT(HealthCollider)

public:
    float HealthChange = -0.1f;

private:
    void Affect() override;
};

class StarCollider : public GenericCollider
{
    COMPONENT(StarCollider)

public:
    int StarNumber = 1; // from 1

private:
    void Affect() override;
};

class WinLevelCollider : public GenericCollider
{
    COMPONENT(WinLevelCollider)

public:
    float ShowDialogDelay = 0; // seconds

private:
    void Affect() override;
};

class LoseLevelCollider : public GenericCollider
{
    COMPONENT(LoseLevelCollider)

public:
    float ShowDialogDelay = 0; // seconds

private:
    void Affect() override;
};

}
