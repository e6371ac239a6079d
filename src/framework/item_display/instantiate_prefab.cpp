#include "framework/item_display/instantiate_prefab.h"

namespace framework
{

SCENE_FIELDS(InstantiatePrefab, PrefabType, Name, Parent, WorldPositionStays)

void InstantiatePrefab::OnCreate()
{
    if (const IBaseGameItemManager* manager = GetIBaseGameItemManager()) CurrentItem = manager->BaseSelected();
    RunOnState::OnCreate();
}

void InstantiatePrefab::RunMethod()
{
    if (CurrentItem)
        CurrentItem->InstantiatePrefab(PrefabType, Name, Parent ? Parent.Get() : &Owner(), WorldPositionStays);
}

}
