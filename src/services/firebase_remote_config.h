// Fetches the numbers that the studio sets from afar, once in each run of the game, and writes them to where the game
// reads them.
#pragma once

#include "core/boot/boot_signals.h"
#include "framework/game/singleton.h"

class KRVFirebaseRemoteConfig : public SingletonPersistant<KRVFirebaseRemoteConfig>
{
    COMPONENT(KRVFirebaseRemoteConfig)

public:
    float remoteConfigStartTime = 0.75f; // how full the boot bar must be before the fetch begins, 0..1

    static inline Event<std::string>& OnFirebaseRemoteDataFetched = boot::remoteValuesFetched; // or it has failed
    static inline Event<> OnFirebaseRemoteConfigDataFetched; // just before that, where every value could be read
    static inline bool isFirebaseRemoteDataFetched = false;  // and from then on this

private:
    void OnEnable() override;
    Routine InitialiseRemoteConfig();

    bool hasBegun = false;
};
