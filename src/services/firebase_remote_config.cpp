#include "services/firebase_remote_config.h"

#include "core/boot/loading_circle.h"
#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/runtime.h"
#include "platform/remote_values.h"
#include "services/firebase_initialize.h"
#include "services/remote_keys.h"

#include <fmt/chrono.h>

SCENE_FIELDS(KRVFirebaseRemoteConfig, remoteConfigStartTime)

using platform::RemoteFetch, platform::RemoteValues;

namespace
{
void ForgetLastRun() { KRVFirebaseRemoteConfig::isFirebaseRemoteDataFetched = false; }
BEFORE_FIRST_SCENE(ForgetLastRun)

void LogFetch(const RemoteFetch& fetch)
{
    switch (fetch.result)
    {
    case RemoteFetch::Result::Done: return log::Debug("remote values are here, of {:%F %T}", fetch.time);
    case RemoteFetch::Result::Throttled:
        return log::Debug("remote values: no more before {:%F %T}", fetch.throttledUntil);
    default: return log::Debug("remote values could not be fetched");
    }
}
}

void KRVFirebaseRemoteConfig::OnEnable()
{
    if (std::exchange(hasBegun, true)) return;
    KRVFirebaseInitialize::WhenReady([self = Ref(this)] {
        if (self) self->StartRoutine(self->InitialiseRemoteConfig());
    });
}

Routine KRVFirebaseRemoteConfig::InitialiseRemoteConfig()
{
    co_await Until([this] {
        const auto bar = LoadingCircle::Instance(); // it goes when the title is there
        return !bar || bar->fillPercentage() >= remoteConfigStartTime;
    });
    try
    {
        co_await RemoteValues().Fetch(KRVGameConstants::RemoteConfigCacheSeconds);
        const RemoteFetch fetch = RemoteValues().LastFetch();
        LogFetch(fetch);
        if (fetch.result == RemoteFetch::Result::Done) RemoteValues().Activate();
        TakeRemoteValues();
        isFirebaseRemoteDataFetched = true;
        OnFirebaseRemoteConfigDataFetched();
    }
    catch (const std::exception& error)
    {
        log::Error("Remote Config Error: {}", error.what());
    }
    OnFirebaseRemoteDataFetched("");
}
