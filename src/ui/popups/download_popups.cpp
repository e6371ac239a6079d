#include "ui/popups/download_popups.h"

#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "framework/dialogs/dialog_manager.h"
#include "services/firebase_helper.h"
#include "ui/popups/first_welcome.h"

SCENE_FIELDS(ShowDownloadWallPopup, progressText, progressTextForSize, progressImage, progressImageForSize,
             showFileName, Title, Descriptions)
SCENE_NEEDS(ShowDownloadWallPopup, progressText, progressImage, Descriptions)
SCENE_OPERATIONS(ShowDownloadWallPopup, Show, Close, LetsPlayButton)
SCENE_FIELDS(ShowDownloadCarPopup)
SCENE_FIELDS(ShowFetchDownloadSizePopup)

std::string GetBytesStr(double bytes, int precision)
{
    constexpr const char* Prefixes[] = {"B", "KB", "MB", "GB", "TB"};
    size_t unit = 0;
    for (; bytes >= 1024 && unit + 1 < std::size(Prefixes); bytes /= 1024) ++unit;
    return fmt::format("{:.{}f} {}", bytes, precision, Prefixes[unit]);
}

bool ShowDownloadWallPopup::IsShowing() const { return Get<DialogInstance>()->IsShown; }

void ShowDownloadWallPopup::SetInfo(std::function<void()> cancelEvent, int64_t total)
{
    DownloadCancelEvent = std::move(cancelEvent);
    totalDownloadSize = total;
}

void ShowDownloadWallPopup::UpdateProgress(const std::string& fileName, float progress)
{
    const std::string file = showFileName ? fileName + "..." : "";
    progressText->SetText(fmt::format("{}{}%", file, std::lrint(progress * 100)));
    progressImage->fillAmount = progress;
}

void ShowDownloadWallPopup::UpdateProgress(const std::string& fileName, int64_t downloadedSize)
{
    if (totalDownloadSize <= 0) return;
    const auto size = [](int64_t bytes) { return GetBytesStr(static_cast<double>(bytes), 0); };
    const std::string file = showFileName ? fileName + "..." : "";
    const float share = static_cast<float>(downloadedSize) / static_cast<float>(totalDownloadSize);
    if (progressTextForSize)
        progressTextForSize->SetText(fmt::format("{}{}/{}", file, size(downloadedSize), size(totalDownloadSize)));
    if (progressImageForSize) progressImageForSize->fillAmount = share;
    UpdateProgress("", share);
}

void ShowDownloadWallPopup::Show()
{
    UpdateProgress("", 0.0f);
    const auto line = static_cast<size_t>(random::Int(0, static_cast<int>(Descriptions.size()) - 1));
    Get<DialogInstance>()->Show({.Title = Title.GetValue(),
                                 .Text = Descriptions.at(line).GetValue(),
                                 .DoneCallback = {this, &ShowDownloadWallPopup::Answered},
                                 .Buttons = DialogButtonsType::Custom,
                                 .DestroyOnClose = false});
}

void ShowDownloadWallPopup::Answered(DialogInstance& dialog)
{
    if (dialog.DialogResult == DialogResultType::Cancel) OnDownloadCancelPressed();
}

void ShowDownloadWallPopup::Close()
{
    if (IsShowing()) Get<DialogInstance>()->DoneFinished();
    Destroy(&Owner());
}

void ShowDownloadWallPopup::CloseAfterCompletion()
{
    if (!IsShowing()) return Close();
    UpdateProgress("", 1.0f);
    StartRoutine(CloseLater());
}

Routine ShowDownloadWallPopup::CloseLater()
{
    co_await RealSeconds(0.2f);
    Close();
}

void ShowDownloadWallPopup::LetsPlayButton()
{
    if (auto* welcome = FindComponent<FTUEDownloadUIHandler>()) welcome->Get<DialogInstance>()->DoneOk();
}

static void CountCarDownload(const char* action)
{
    AnalyticsEvent("asset_bundle_download_popup").With("action", action).Send();
}

void ShowDownloadCarPopup::Show()
{
    ShowDownloadWallPopup::Show();
    CountCarDownload("shown");
}

void ShowDownloadCarPopup::OnDownloadCancelPressed()
{
    ShowDownloadWallPopup::OnDownloadCancelPressed();
    // This popup goes as soon as the download has stopped.
    const auto answered = [yes = OnDownloadCancelYesPressed, no = OnDownloadCancelNoPressed](DialogInstance& dialog) {
        const bool isYes = dialog.DialogResult == DialogResultType::Yes;
        CountCarDownload(isYes ? "yes" : "no");
        if (const auto& next = isYes ? yes : no) next();
    };
    DialogManager::Show("DownloadCancelPopup", {.DoneCallback = {DialogManager::Instance().Get(), answered},
                                                .Buttons = DialogButtonsType::YesNo});
}
