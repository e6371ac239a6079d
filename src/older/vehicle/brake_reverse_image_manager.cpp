/*
 * Shows one of two pictures and hides the other, as the transmission setting says. It is read on
 * creation and in each call of ToggleImage, so a later change needs that call.
 */
#include "older/vehicle/brake_reverse_image_manager.h"

#include "core/state/settings.h"
#include "engine/core/field_types.h"

SCENE_FIELDS(BrakeReverseImageManager, brake, brakeReverse)
SCENE_NEEDS(BrakeReverseImageManager, brake, brakeReverse)
SCENE_OPERATIONS(BrakeReverseImageManager, ToggleImage)

void BrakeReverseImageManager::OnCreate()
{
    Newest::OnCreate();
    ToggleImage();
}

void BrakeReverseImageManager::ToggleImage()
{
    brake->SetActive(KRVGameConstants::IsManualTransmission);
    brakeReverse->SetActive(!KRVGameConstants::IsManualTransmission);
}
