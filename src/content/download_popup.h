// What the player sees of a download. The windows themselves stand in ui/popups.
#pragma once

#include "content/request.h"
#include "engine/core/component.h"

class IDownloadPopup : public Component
{
public:
    // After a download was cancelled, and that was confirmed.
    std::function<void()> OnDownloadCancelYesPressed, OnDownloadCancelNoPressed;

    virtual bool IsShowing() const = 0;
    virtual void SetInfo(std::function<void()> cancelEvent, int64_t totalDownloadSize) = 0; // bytes; 0: not known
    virtual void UpdateProgress(const std::string& fileName, float progress) = 0;           // 0..1
    virtual void UpdateProgress(const std::string& fileName, int64_t downloadedSize) = 0;   // bytes
    virtual void Show() = 0;
    virtual void Close() = 0;
    virtual void CloseAfterCompletion() = 0; // once it was seen full
};

// Keeps a popup up to date, or none, and says what went wrong.
class DownloadPopupHandler
{
public:
    explicit DownloadPopupHandler(IDownloadPopup* downloadPopup = nullptr) : downloadPopup(downloadPopup) {}
    virtual ~DownloadPopupHandler() = default;

    void OnDownloadRequestStarted(IRequest& downloadRequest, int64_t downloadSize);
    template <class T>
    void OnDownloadRequestProgress(const std::string& fileName, T value)
    {
        if (downloadPopup) downloadPopup->UpdateProgress(fileName, value);
    }
    void OnDownloadRequestCompleted(bool closeImmediately);
    void OnDownloadRequestStopped();
    virtual void OnDownloadRequestFailed(const std::string& message);

private:
    const Ref<IDownloadPopup> downloadPopup;
};

// Tries again by itself when the connection was lost, once it is back, and a little later each time.
class DownloadPopupHandlerWithRetry : public DownloadPopupHandler
{
public:
    DownloadPopupHandlerWithRetry(IDownloadPopup* downloadPopup, std::function<void()> retryAction)
        : DownloadPopupHandler(downloadPopup), RetryAction(std::move(retryAction))
    {
    }
    void OnDownloadRequestFailed(const std::string& message) override;

private:
    const std::function<void()> RetryAction;
};

// Whether a request that failed for this reason may succeed as soon as the device is online again.
bool IsLostConnection(const std::string& reason);
// Waits, and then for the device to be online.
Routine WaitForInternet(float seconds);
