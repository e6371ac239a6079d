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
        std::string AddPooledItem;     // nothing comes of it: there are no pools, see GameActionAddPooledItem
        Ref<Sound> AudioClip;
        std::vector<Ref<Object>> EnableGameObjects, DisableGameObjects;
        SceneObjectEvent Callback; // the other object
    };
    TriggerData Enter, Within, Exit;

protected:
    virtual void Affect() {} // on entry and on each stay
    void OnCreate() override;

private:
    bool Run(Phase phase, Object& other) final;
};

class CoinCollider : public GenericCollider
{
    COMPONENT(CoinCollider)

public:
    int CoinChange = 1;
    bool ChangePlayerCoins = true, ChangeLevelCoins = true;

protected:
    void Affect() override;
};

class PointsCollider : public GenericCollider
{
    COMPONENT(PointsCollider)

public:
    int PointsChange = 1;
    bool ChangePlayerPoints = true, ChangeLevelPoints = true;

protected:
    void Affect() override;
};

class HealthCollider : public GenericCollider
{
    COMPONENT(HealthCollider)

public:
    float HealthChange = -0.1f;

protected:
    void Affect() override;
};

class StarCollider : public GenericCollider
{
    COMPONENT(StarCollider)

public:
    int StarNumber = 1; // from 1

protected:
    void Affect() override;
};

class WinLevelCollider : public GenericCollider
{
    COMPONENT(WinLevelCollider)

public:
    float ShowDialogDelay = 0; // seconds

protected:
    void Affect() override;
};

class LoseLevelCollider : public GenericCollider
{
    COMPONENT(LoseLevelCollider)

public:
    float ShowDialogDelay = 0; // seconds

protected:
    void Affect() override;
};

}
