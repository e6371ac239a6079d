#include "content/bundle_request_processor.h"

#include "framework/localisation/global_localisation.h"

template <class T>
void BundleRequestProcessor::Follow(Request<T>& request, Succeeded<T> succeeded, Failed failed, int64_t size) const
{
    const auto handler = downloadPopupHandler;
    if (handler) request.OnStarted.Add(nullptr, [=, &request] { handler->OnDownloadRequestStarted(request, size); });
    request.OnCompleted.Add(nullptr, [=](const T& result) {
        if (!succeeded(result)) return TellFailure(handler.get(), failed, "Error");
        if (handler) handler->OnDownloadRequestCompleted(false);
    });
    request.OnFailed.Add(nullptr, [=](const std::string& message) { TellFailure(handler.get(), failed, message); });
}

void BundleRequestProcessor::TellFailure(DownloadPopupHandler* handler, const Failed& failed,
                                         const std::string& message)
{
    const bool isStopped = message.find("Aborted") != std::string::npos;
    if (!isStopped && failed) failed();
    if (handler) isStopped ? handler->OnDownloadRequestStopped() : handler->OnDownloadRequestFailed(message);
}

void BundleRequestProcessor::ProcessDownloadRequest(const std::shared_ptr<AssetRequest>& downloadRequest,
                                                    Succeeded<BundlePointer> OnRequestSuccess, Failed OnRequestFailed)
{
    AssetRequest& request = *downloadRequest;
    Follow(request, std::move(OnRequestSuccess), std::move(OnRequestFailed), 0);
    if (const auto handler = downloadPopupHandler)
        request.OnProgress.Add(nullptr, [handler, &request](const std::string& file, float) {
            handler->OnDownloadRequestProgress(file, request.Progress());
        });
    request.Send();
}

void BundleRequestProcessor::ProcessBatchDownloadRequest(const std::shared_ptr<BatchBundleRequest>& downloadRequest,
                                                         Succeeded<Bundles> OnRequestSuccess, Failed OnRequestFailed,
                                                         int64_t totalDownloadSize)
{
    BatchBundleRequest& request = *downloadRequest;
    Follow(request, std::move(OnRequestSuccess), std::move(OnRequestFailed), totalDownloadSize);
    if (const auto handler = downloadPopupHandler)
        request.OnProgress.Add(nullptr, [handler, &request, totalDownloadSize](const std::string& file, float) {
            if (totalDownloadSize > 0)
                handler->OnDownloadRequestProgress(file, request.DownloadedBundleSize());
            else
                handler->OnDownloadRequestProgress(file, request.Progress());
        });
    request.Send();
}

void BundleRequestProcessor::ProcessContentLengthRequest(const std::shared_ptr<BatchBundleRequest>& downloadRequest,
                                                         std::function<void(int64_t)> OnRequestSuccess,
                                                         Failed OnRequestFailed)
{
    const auto handler = downloadPopupHandler;
    if (handler) handler->OnDownloadRequestStarted(*downloadRequest, 0);
    downloadRequest->OnFailed.Add(
        nullptr, [=](const std::string& message) { TellFailure(handler.get(), OnRequestFailed, message); });
    downloadRequest->GetSize(
        [handler](float progress) {
            if (handler)
                handler->OnDownloadRequestProgress(GlobalLocalisation::GetTextOrKey("DownloadingAssets.Text"),
                                                   progress);
        },
        [=](int64_t size) {
            if (size < 0) return TellFailure(handler.get(), OnRequestFailed, "NetworkError");
            OnRequestSuccess(size);
            if (handler) handler->OnDownloadRequestCompleted(true);
        });
}
