#include "freedrive/places/object_visible.h"

SCENE_FIELDS(ObjectVisible)

void ObjectVisible::OnVisible()
{
    if (OnObjectVisible) OnObjectVisible();
}

void ObjectVisible::OnInvisible()
{
    if (OnObjectInVisible) OnObjectInVisible();
}
