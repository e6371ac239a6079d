// Ties a scene to what the device can show.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "engine/ui/text.h"

// Its object stays only on devices of one kind.
class QualityModder : public Component
{
    COMPONENT(QualityModder)

public:
    int EnableForQuality = 2; // 0, 1 or 2, from the weakest to the strongest

private:
    void OnEnable() override;
};

// A panel on which the quality is chosen.
class QualitySettingCustomiser : public Component
{
    COMPONENT(QualitySettingCustomiser)

public:
    Ref<Text> displaylevel;

    void SetQualityLevel(float value); // 6, 7 or 8
    void SetLow(bool isOn);
    void SetMid(bool isOn);
    void SetHigh(bool isOn);

private:
    void OnStart() override;
};

// Moves an object to a layer, and all below it too.
inline void SetLayer(Object& parent, int layer, bool includeChildren)
{
    parent.layer = layer;
    if (!includeChildren) return;
    for (Object* child : parent.Children()) SetLayer(*child, layer, true);
}
