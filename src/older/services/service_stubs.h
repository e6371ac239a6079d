// Services that the game has no use for. Scenes may hold them.
#pragma once

#include "engine/core/assets.h"
#include "engine/storage/stored.h"
#include "framework/game/singleton.h"

// Notices that reach the player while the game is closed.
class PNSManager : public SingletonPersistant<PNSManager>
{
    COMPONENT(PNSManager)

public:
    static Stored<int> PNSActivated() { return {"PNSActivated", 0}; } // kept for whoever has switched them on
    void EnablePNSScript() {}
};

class LevelPNS : public SingletonPersistant<LevelPNS>
{
    COMPONENT(LevelPNS)

public:
    Ref<Object> pnsObj;
};

class KRVPNSAndroid : public Component
{
    COMPONENT(KRVPNSAndroid)
};

class KRVPNSIOS : public Component
{
    COMPONENT(KRVPNSIOS)
};

// A social network.
class FBHandler : public Component
{
    COMPONENT(FBHandler)
};

class KRVFBActivateApp : public Component
{
    COMPONENT(KRVFBActivateApp)
};

// A second service that tells where players come from; its key stands in the settings.
class KRVAppsFlyer : public SingletonPersistant<KRVAppsFlyer>
{
    COMPONENT(KRVAppsFlyer)
};

// What a device knows of an installed program.
struct PackageInfo
{
    std::string packageName, versionName;
    int versionCode = 0;
    int64_t firstInstallTime = 0, lastUpdateTime = 0;
};

// What a telephone says of its system. What the game asks of a device stands in platform/device_info.h.
struct DeviceInfo
{
    std::string CODENAME, INCREMENTAL, RELEASE;
    int SDK = 0;
};

// The networks whose adverts may tell a device where a player came from.
struct SKAdNetworkItemData
{
    std::string key = "SKAdNetworkIdentifier", value;
};

class SKAdNetworkItemsCollection : public DataAsset
{
    SCENE_CLASS(SKAdNetworkItemsCollection)

public:
    std::string ResourcePath;
    std::vector<SKAdNetworkItemData> sKAdNetworkItemDatas;
};
