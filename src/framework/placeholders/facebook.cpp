#include "framework/placeholders/facebook.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"

namespace framework
{

SCENE_FIELDS(EnableIfFacebookSDK)
SCENE_FIELDS(EnableIfUserDataLoaded)
SCENE_FIELDS(OnButtonClickAppRequest)
SCENE_FIELDS(OnButtonClickShareLink)
SCENE_FIELDS(EnableIfPermissionsGranted, PermissionUserFriends, PermissionPublishActions)

void OnButtonClickAppRequest::OnClick()
{
    log::Warning("OnButtonClickAppRequest only works if you enable and setup the Facebook SDK");
}

void OnButtonClickShareLink::OnClick()
{
    log::Warning("OnButtonClickShareLink only works if you enable and setup the Facebook SDK");
}

}
