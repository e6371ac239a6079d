// The windows in which a player sees what is downloaded. Each stands beside the dialog that it shows.
#pragma once

#include "content/download_popup.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/dialogs/dialog_instance.h"

class ShowDownloadWallPopup : public IDownloadPopup
{
    COMPONENT(ShowDownloadWallPopup)

public:
    Ref<Text> progressText, progressTextForSize;    // "38%", "5 MB/48 MB"; the second where there is room
    Ref<Image> progressImage, progressImageForSize; // their bars
    bool showFileName = false;                      // before the numbers
    LocalisableText Title;
    std::vector<LocalisableText> Descriptions; // another one each time

    bool IsShowing() const override;
    void SetInfo(std::function<void()> cancelEvent, int64_t totalDownloadSize) override;
    void UpdateProgress(const std::string& fileName, float progress) override;
    void UpdateProgress(const std::string& fileName, int64_t downloadedSize) override;
    void Show() override;
    void Close() override;
    void CloseAfterCompletion() override;
    void LetsPlayButton(); // a new player goes on from the welcome that lies beside it

protected:
    virtual void OnDownloadCancelPressed() { DownloadCancelEvent(); }

private:
    void Answered(DialogInstance& dialog);
    Routine CloseLater();

    std::function<void()> DownloadCancelEvent = [] {};
    int64_t totalDownloadSize = 0; // bytes
};

// Of cars. "Cancel" has to be confirmed; else the download begins again with what is missing still.
class ShowDownloadCarPopup : public ShowDownloadWallPopup
{
    COMPONENT(ShowDownloadCarPopup)

public:
    void Show() override;

private:
    void OnDownloadCancelPressed() override;
};

// While the game asks how much there is to download.
class ShowFetchDownloadSizePopup : public ShowDownloadWallPopup
{
    COMPONENT(ShowFetchDownloadSizePopup)
};

// "48 MB", with so many decimals.
std::string GetBytesStr(double bytes, int precision);
