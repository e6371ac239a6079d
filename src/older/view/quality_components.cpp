#include "older/view/quality_components.h"

#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/render/renderer.h"

SCENE_FIELDS(QualityModder, EnableForQuality)
SCENE_FIELDS(QualitySettingCustomiser, displaylevel)
SCENE_OPERATIONS(QualitySettingCustomiser, SetQualityLevel, SetLow, SetMid, SetHigh)

void QualityModder::OnEnable()
{
    if (KRVGameConstants::QLevel != EnableForQuality) Owner().SetActive(false);
}

void QualitySettingCustomiser::OnStart() { SetQualityLevel(static_cast<float>(render::Quality())); }

void QualitySettingCustomiser::SetQualityLevel(float value)
{
    if (displaylevel) displaylevel->SetText(fmt::format("Level {}", value));
    render::SetQuality(static_cast<int>(value));
}

void QualitySettingCustomiser::SetLow(bool isOn)
{
    if (isOn) SetQualityLevel(6);
}
void QualitySettingCustomiser::SetMid(bool isOn)
{
    if (isOn) SetQualityLevel(7);
}
void QualitySettingCustomiser::SetHigh(bool isOn)
{
    if (isOn) SetQualityLevel(8);
}
