#include "content/download_popup.h"

#include "engine/net/http.h"
#include "framework/dialogs/dialog_manager.h"

namespace
{
void ShowDownloadErrorPopup(const std::string& message)
{
    const bool isDiskFull = message.find("LowMemory") != std::string::npos;
    const std::string popup = isDiskFull ? "LowMemoryPopup" : "DownloadErrorPopup";
    const std::string text = IsLostConnection(message) ? "NoInternetPopup" : popup;
    DialogManager::Show(popup, {.TitleKey = text + ".Title", .TextKey = text + ".Message"});
}
}

bool IsLostConnection(const std::string& reason)
{
    return reason == "NetworkError" || reason == "TimeOut" || reason == "ProgressStuck";
}

Routine WaitForInternet(float seconds)
{
    co_await RealSeconds(seconds);
    co_await Until([] { return net::IsOnline(); });
}

void DownloadPopupHandler::OnDownloadRequestStarted(IRequest& downloadRequest, int64_t downloadSize)
{
    if (!downloadPopup) return;
    const auto stop = [request = downloadRequest.weak_from_this()] {
        if (const auto running = request.lock()) running->Stop();
    };
    downloadPopup->SetInfo(stop, downloadSize);
    downloadPopup->Show();
}

void DownloadPopupHandler::OnDownloadRequestCompleted(bool closeImmediately)
{
    if (downloadPopup) closeImmediately ? downloadPopup->Close() : downloadPopup->CloseAfterCompletion();
}

void DownloadPopupHandler::OnDownloadRequestStopped()
{
    if (downloadPopup) downloadPopup->Close();
}

void DownloadPopupHandler::OnDownloadRequestFailed(const std::string& message)
{
    OnDownloadRequestStopped();
    ShowDownloadErrorPopup(message);
}

void DownloadPopupHandlerWithRetry::OnDownloadRequestFailed(const std::string& message)
{
    if (!IsLostConnection(message)) return DownloadPopupHandler::OnDownloadRequestFailed(message);
    OnDownloadRequestStopped();
    constexpr float Pause = 5; // seconds: the network may come and go
    const auto retry = [](std::function<void()> action) -> Routine {
        co_await WaitForInternet(Pause);
        action();
    };
    Detach(retry(RetryAction));
}
