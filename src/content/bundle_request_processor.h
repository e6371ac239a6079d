// Sends a request for bundles, tells the caller how it ended, and keeps the player informed.
#pragma once

#include "content/bundles/pack_requests.h"
#include "content/download_popup.h"

class BundleRequestProcessor
{
public:
    using Failed = std::function<void()>; // not for a download that was stopped
    // Takes what has come, and tells whether it can be used. If not, the download has failed after all.
    template <class T>
    using Succeeded = std::function<bool(const T&)>;

    // Without a handler the player hears nothing.
    explicit BundleRequestProcessor(std::shared_ptr<DownloadPopupHandler> downloadPopupHandler = nullptr)
        : downloadPopupHandler(std::move(downloadPopupHandler))
    {
    }

    void ProcessDownloadRequest(const std::shared_ptr<AssetRequest>& downloadRequest,
                                Succeeded<BundlePointer> OnRequestSuccess, Failed OnRequestFailed);
    // Where the size is known, in bytes, the player sees how much of it is there; else the share.
    void ProcessBatchDownloadRequest(const std::shared_ptr<BatchBundleRequest>& downloadRequest,
                                     Succeeded<Bundles> OnRequestSuccess, Failed OnRequestFailed,
                                     int64_t totalDownloadSize = 0);
    // How large the download would be.
    void ProcessContentLengthRequest(const std::shared_ptr<BatchBundleRequest>& downloadRequest,
                                     std::function<void(int64_t)> OnRequestSuccess, Failed OnRequestFailed);

private:
    template <class T>
    void Follow(Request<T>& request, Succeeded<T> succeeded, Failed failed, int64_t size) const;
    static void TellFailure(DownloadPopupHandler* handler, const Failed& failed, const std::string& message);

    const std::shared_ptr<DownloadPopupHandler> downloadPopupHandler;
};
