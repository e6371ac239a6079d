// The gate of the statistics and of the values from outside: nothing reaches them before the service has found
// that it can work on this device.
//
//     KRVFirebaseInitialize::WhenReady([] { ... });      // at once, or later in the order of the calls
//
// The component stands in the first scene and leads on to the next.
#pragma once

#include "core/boot/boot_signals.h"
#include "framework/game/singleton.h"

class KRVFirebaseInitialize : public SingletonPersistant<KRVFirebaseInitialize>
{
    COMPONENT(KRVFirebaseInitialize)

public:
    std::string SceneToLoad = "MainScene";

    static inline bool FirebaseDependenciesChecked = false; // stays so on a device where the service can't work
    static inline Event<>& OnFirebaseInitedAction = boot::analyticsReady; // once, when it turns true

    static void WhenReady(std::function<void()> work);

private:
    void OnEnable() override;
    void OnStart() override;
};
