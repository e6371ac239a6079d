#include "traffic/cars/slot_paint.h"

#include "core/state/progress.h"
#include "engine/core/field_types.h"

using namespace engine;

SCENE_FIELDS(SlotPaint, body, leftDoor, rightDoor, myMaterials, myDecalMaterials, myMaterialNumInOrder,
             myDecalMaterialNum, leftDoorMaterilNum, rightDoorMaterialNum, HeadLight, TailLight)
SCENE_OPERATIONS(SlotPaint, SwitchColor)

namespace
{
void Put(const Ref<MeshRenderer>& part, int place, const SlotPaint::Materials& list, int num)
{
    if (part && place >= 0 && num >= 0 && num < std::ssize(list)) part->SetMaterial(place, list[num]);
}
}

void SlotPaint::SwitchColor(int num)
{
    if (body) Put(body, myMaterialNumInOrder, myMaterials, num);
    if (body) Put(body, myDecalMaterialNum, myDecalMaterials, num);
    Put(leftDoor, leftDoorMaterilNum, myMaterials, num);
    Put(rightDoor, rightDoorMaterialNum, myMaterials, num);
}

void SlotPaint::LightForTheScene()
{
    for (const Ref<Object>& light : {HeadLight, TailLight})
        if (light) light->SetActive(KRVGameConstants::isNightScene());
}
