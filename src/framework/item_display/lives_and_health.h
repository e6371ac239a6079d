// The player's lives and health: shown, set at the start of a scene, and lost.
#pragma once

#include "framework/items/item_messages.h"
#include "framework/utilities/enable_disable_game_object.h"

namespace framework
{

// Met while the player has at least so many lives.
class EnableBasedUponNumberOfLives : public EnableDisableGameObjectMessaging<LivesChangedMessage>
{
    COMPONENT(EnableBasedUponNumberOfLives)

public:
    int Lives = 1;

private:
    void OnStart() override;
    bool IsConditionMet(const LivesChangedMessage& message) override { return message.New >= Lives; }
};

// Puts a copy of a template for each life below its object.
class CreateLivesIcons : public Component
{
    COMPONENT(CreateLivesIcons)

public:
    Ref<Object> Prefab;             // with an EnableBasedUponNumberOfLives, or one below it
    bool UseGlobalLifeCount = true; // those with which a player starts
    int Lives = 0;                  // else

private:
    void OnCreate() override;
};

class SetLives : public Component
{
    COMPONENT(SetLives)

public:
    bool UseGlobalLifeCount = true;
    int Lives = 0; // else

private:
    void OnStart() override;
};

class SetHealth : public Component
{
    COMPONENT(SetHealth)

public:
    int Health = 0; // 0 or 1

private:
    void OnStart() override;
};

// Lost health costs a life. While some are left, the player goes on in full health.
class DecreaseLivesWhenHealthIsZero : public RunOnMessage<HealthChangedMessage>
{
    COMPONENT(DecreaseLivesWhenHealthIsZero)

    bool RunMethod(const HealthChangedMessage& message) override;
};

// Shows an object for a while whenever the number of lives changes.
class OnLifeLostEnableGameobject : public RunOnMessage<LivesChangedMessage>
{
    COMPONENT(OnLifeLostEnableGameobject)

public:
    Ref<Object> Target;
    float DisableDelay = 0; // seconds; 0: it stays

private:
    bool RunMethod(const LivesChangedMessage& message) override;
    Routine HideLater();
};

// Fills the Image of its object as far as the player is healthy.
class ShowHealthImage : public RunOnMessage<HealthChangedMessage>
{
    COMPONENT(ShowHealthImage)

public:
    ShowHealthImage() { SubscribeType = SubscribeTypeOptions::StartDestroy; }

    Color HealthTintFull, HealthTintEmpty;

private:
    void OnStart() override;
    bool RunMethod(const HealthChangedMessage& message) override;
};

}
