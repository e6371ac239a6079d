// Waits with the player for a rewarded video, plays it as soon as there is one, and gives up after a while.
#pragma once

#include "engine/storage/stored.h"
#include "ui/popups/popup.h"

class VideoSearchPopup : public OverlayPopup
{
    COMPONENT(VideoSearchPopup)

public:
    static constexpr const char* ResourcePath = "UI/Popups/VideoSearchPopup";
    static constexpr float pingInterval = 5,
                           searchDuration = 15; // seconds of real time: the level behind it may stand still

    Ref<Object> searchPanel, failedPanel;

    static inline Stored<int> ViewCount{"VideoSearchPopupViewCount", 0};

    void Retry();
    void Close() override;

private:
    enum class SearchState { Searching, NotAvailable };

    void OnEnable() override;
    void OnDisable() override;
    Routine SearchAd();
    void SetState(SearchState to);
    void TellTap(const char* button) const;

    SearchState state = SearchState::Searching;
    double searchStart = 0;
};
