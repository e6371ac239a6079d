// Shows popups, one after the other; overlays among them pile up by their priority.
//
//     PopupManager::Instance()->AddPopup(*resources::Load<Object>("UI/Popups/VideoSearchPopup"));
//
// A popup is a template with a Popup. It appears on the canvas whose PopupCanvas is the newest. Between two screens, when
// there is none, popups wait for the next one.
#pragma once

#include "framework/game/newest.h"
#include "framework/game/singleton.h"
#include "ui/popups/popup.h"

#include <deque>
#include <vector>

// Marks the canvas that popups appear on. A newer one covers it until it goes.
class PopupCanvas : public Newest<PopupCanvas>
{
    COMPONENT(PopupCanvas)
};

enum class PopupOpenMode { IMMEDIATE, NEXT_FRAME };

class PopupManager : public framework::SingletonPersistant<PopupManager>
{
    COMPONENT(PopupManager)

public:
    // A plain one comes once no other is open. An overlay comes at once where it would lie on top, else when all above it
    // have closed.
    void AddPopup(Object& popup, PopupOpenMode openMode = PopupOpenMode::IMMEDIATE);
    // At once, whatever is open. None where no canvas waits for popups.
    Ref<Popup> ShowPopup(Object& popup);
    bool IsPopupOpen() const { return popupCount > 0; }

    // For windows that are no popups themselves but hold others back.
    void PopupOpened() { ++popupCount; }
    void PopupClosed();

private:
    struct Overlay
    {
        int priority = 0;
        Ref<Object> popup; // the template
        Ref<Popup> shown;
    };

    void OnFrame() override;
    void ShowTopOverlay();
    void DropClosedOverlays();

    std::deque<Ref<Object>> popupQueue;
    std::vector<Overlay> overlayQueue; // the last one on top
    int popupCount = 0;                // that are open
};
