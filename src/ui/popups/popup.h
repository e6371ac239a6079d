// A window that the PopupManager shows from a template, and counts as open for as long as it can be seen.
#pragma once

#include "engine/core/component.h"

class Popup : public Component
{
    COMPONENT(Popup)

public:
    bool IsOpened() const { return isOpened; } // a template never is
    bool IsClosed() const { return isClosed; }
    virtual void Close(); // for good

protected:
    // A class that overrides one of these calls it too.
    void OnEnable() override;
    void OnDisable() override;

private:
    bool isOpened = false, isClosed = false;
};

// Lies above the other popups and, among its kind, above those of lower priority.
class OverlayPopup : public Popup
{
    COMPONENT(OverlayPopup)

public:
    int priority = 0;
    int Priority() const { return priority; }
};
