// The base of behaviours that there are many of, such as cars and people in traffic: the update queues call them in a chosen
// order.
//
//     class Walker : public CoreMonoBeh
//     {
//         COMPONENT(Walker)
//         void CoreInitSetup() override { UM_SETTINGS_UPDATE = {204, true, true}; }
//         void CoreUpdate() override;
//     };
#pragma once

#include "engine/core/component.h"

#include <cstdint>

// How a behaviour takes part in a queue. It stays out of those whose settings it leaves as they are.
struct LoopUpdateSettings
{
    LoopUpdateSettings() = default;
    LoopUpdateSettings(uint8_t order, bool autoManage, bool eligible)
        : isInited(true), eligibleForUpdate(eligible), AutoManageEnableDisableEvents(autoManage), UpdateOrder(order)
    {
    }

    bool isInited = false;
    bool eligibleForUpdate = false;             // is called; else it only keeps its place
    bool AutoManageEnableDisableEvents = false; // the component's own switch decides that
    uint8_t UpdateOrder = 0;                    // lower ones first
};

class CoreMonoBeh : public Component
{
public:
    LoopUpdateSettings UM_SETTINGS_UPDATE;         // after the late hooks of all components
    LoopUpdateSettings UM_SETTINGS_GAMEPLAYUPDATE; // after that queue
    LoopUpdateSettings UM_SETTINGS_FIXEDUPDATE;    // before the frame hooks, in the order of joining

protected:
    virtual void CoreInitSetup() {} // chooses the queues
    virtual void CoreAwake() {}
    virtual void CoreStart() {}
    virtual void CoreUpdate() {}
    virtual void CoreGameplayUpdate() {}
    virtual void CoreFixedUpdate() {}
    virtual void CoreOnEnable() {}
    virtual void CoreOnDisable() {}
    virtual void CoreOnDestroy() {}

private:
    friend class CoreUpdateManager;
    void OnCreate() final;
    void OnStart() final { CoreStart(); }
    void OnEnable() final;
    void OnDisable() final;
    void OnDestroy() final { CoreOnDestroy(); }
    void SetEligible(bool eligible);
};
