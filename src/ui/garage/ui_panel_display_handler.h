// Takes the garage's panels away while the player looks round a car, and brings them back.
#pragma once

#include "engine/core/component.h"
#include "engine/ui/group.h"

class UIPanelDisplayHandler : public Component
{
    COMPONENT(UIPanelDisplayHandler)

public:
    Ref<engine::Group> panels;

    void Show(bool toShow);
    void CloseVisiblePanels() const; // the prices of looks

private:
    void OnFrame() override;

    bool areShown = true;
};
