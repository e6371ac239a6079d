// Services that the game has no use for. Scenes may hold them.
#pragma once

#include "framework/game/singleton.h"

// Notices that reach the player while the game is closed.
class PNSManager : public SingletonPersistant<PNSManager>
{
    COMPONENT(PNSManager)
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
class KRVAppsFlyer : public Component
{
    COMPONENT(KRVAppsFlyer)
};
