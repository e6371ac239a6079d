/*
 * Makes the fields and operations of these otherwise idle services known to scenes, so that scenes
 * can name them.
 */
#include "older/services/service_stubs.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(PNSManager)
SCENE_OPERATIONS(PNSManager, EnablePNSScript)
SCENE_FIELDS(KRVPNSAndroid)
SCENE_FIELDS(KRVPNSIOS)
SCENE_FIELDS(FBHandler)
SCENE_FIELDS(KRVFBActivateApp)
SCENE_FIELDS(KRVAppsFlyer)
SCENE_FIELDS(LevelPNS, pnsObj)
SCENE_FIELDS(SKAdNetworkItemData, key, value)
SCENE_FIELDS(SKAdNetworkItemsCollection, ResourcePath, sKAdNetworkItemDatas)
