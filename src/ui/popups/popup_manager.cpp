#include "ui/popups/popup_manager.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/ui/canvas.h"

SCENE_FIELDS(PopupCanvas)
SCENE_FIELDS(PopupManager)
SCENE_FIELDS(OverlayPopup, priority)
SCENE_OPERATIONS(Popup, Close)

void Popup::Close() { Destroy(&Owner()); }

void Popup::OnEnable()
{
    isOpened = true;
    if (auto manager = PopupManager::Instance()) manager->PopupOpened();
}

void Popup::OnDisable()
{
    isClosed = true;
    if (auto manager = PopupManager::Instance()) manager->PopupClosed();
}

void PopupManager::AddPopup(Object& popup, PopupOpenMode openMode)
{
    if (!popup.Get<Popup>()) return log::Error("The template \"{}\" is no popup", popup.name);
    if (const auto* overlay = popup.Get<OverlayPopup>())
    {
        const auto place = std::ranges::upper_bound(overlayQueue, overlay->priority, {}, &Overlay::priority);
        const bool isOnTop = place == overlayQueue.end();
        overlayQueue.insert(place, {overlay->priority, popup});
        if (isOnTop && openMode == PopupOpenMode::IMMEDIATE) ShowTopOverlay();
    }
    else if (IsPopupOpen() || openMode == PopupOpenMode::NEXT_FRAME || !popupQueue.empty() || !ShowPopup(popup))
        popupQueue.push_back(popup);
}

Ref<Popup> PopupManager::ShowPopup(Object& popup)
{
    const Ref<PopupCanvas> canvas = PopupCanvas::Instance();
    const bool standsAlone = popup.Get<Canvas>(); // above all screens, also where there is no place for others
    if (!canvas && !standsAlone) return nullptr;
    Object& shown = Instantiate(popup, standsAlone ? nullptr : &canvas->Owner());
    shown.SetActive(true); // a template of the scene's own stands there switched off
    return shown.Get<Popup>();
}

void PopupManager::PopupClosed()
{
    --popupCount;
    DropClosedOverlays();
}

void PopupManager::DropClosedOverlays()
{
    std::erase_if(overlayQueue, [](const Overlay& one) { return one.shown && one.shown->IsClosed(); });
}

void PopupManager::OnFrame()
{
    if (!IsPopupOpen() && !popupQueue.empty() && PopupCanvas::Instance())
    {
        const Ref<Object> next = popupQueue.front();
        popupQueue.pop_front();
        if (next) ShowPopup(*next);
    }
    ShowTopOverlay();
}

void PopupManager::ShowTopOverlay()
{
    if (overlayQueue.empty() || overlayQueue.back().shown) return;
    Overlay& top = overlayQueue.back();
    if (!top.popup) return overlayQueue.pop_back();
    // Its creation may add another, which moves the list.
    const Ref<Object> popup = top.popup;
    const Ref<Popup> shown = ShowPopup(*popup);
    for (Overlay& one : overlayQueue)
        if (one.popup == popup && !one.shown)
        {
            one.shown = shown;
            break;
        }
    DropClosedOverlays(); // it may have closed itself at once
}
