#include "ui/rewards/crate_manager.h"

#include "core/open_screens.h"
#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "economy/gifts/reward_system.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/net/http.h"
#include "framework/localisation/localise_components.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"

using namespace KRVGameConstants;

SCENE_FIELDS(FreeCrateManager, claimNowButton, watch_video_button, watch_vido_text, rewardsPanel, TimeRemainingPanel,
             TimerText)
SCENE_NEEDS(FreeCrateManager, claimNowButton, rewardsPanel, TimeRemainingPanel, TimerText)
SCENE_OPERATIONS(FreeCrateManager, OnclickReward, WatchVideoToResetRewardTimer)
SCENE_FIELDS(VIPCrateManager, claimNowButton, watch_video_button, watch_vido_text, rewardsPanel, Rewardedcars,
             driveButton, carPromise, starsPanel, stars_count_text, starSound, starsBegin)
SCENE_NEEDS(VIPCrateManager, claimNowButton, rewardsPanel, stars_count_text)
SCENE_OPERATIONS(VIPCrateManager, OnclickReward, WatchVideoToResetRewardTimer)
SCENE_FIELDS(StarCrateTask)

namespace
{

struct CrateKind
{
    Stored<int>&videosLeft, &videos;
    Stored<bool>& isUnlockable; // by them
};
const CrateKind& KindOf(Crate crate)
{
    static const CrateKind kinds[]{{free_video_counter, Free_Video_Count, RewardSystem::isCrateUnlockablebyVideo},
                                   {vip_video_counter, VIP_Video_Count, RewardSystem::isVipUnlockablebyVideo}};
    return kinds[static_cast<size_t>(crate)];
}

const char* PlacementOf(Crate crate)
{
    using namespace RewardedAdPlacements;
    if (crate == Crate::VIP) return VIP_crate_unlock;
    return OpenScreens::Has(GameScreen::Interim) ? Free_crate_unlock_interim : Free_crate_unlock;
}

}

// ---- Both

void CrateManager::ShowButtons(bool isThere)
{
    claimNowButton->SetActive(isThere);
    const CrateKind& kind = KindOf(crate);
    counted::Limit(kind.videosLeft, kind.videos);
    if (watch_video_button) watch_video_button->SetActive(IsForVideos());
    if (watch_vido_text) watch_vido_text->SetText(counted::Text(kind.videosLeft));
}

bool CrateManager::IsForVideos() const { return !IsThere() && KindOf(crate).isUnlockable; }

// Its time has come, or it was taken elsewhere.
void CrateManager::OnFrame()
{
    const bool isOffered = watch_video_button && watch_video_button->IsActive();
    if (claimNowButton->IsActive() != IsThere() || (watch_video_button && isOffered != IsForVideos())) Arrange();
}

void CrateManager::OnclickReward()
{
    if (!IsThere()) return Arrange();
    if (OpenScreens::Has(GameScreen::Interim) && !net::IsOnline()) return ShowNoInternetPopup();
    opening(crate);
    Amount prize;
    {
        const preferences::Together claim;
        Take();
        prize = Draw();
        PayOut(prize);
    }
    Reveal(prize);
    opened(crate, prize);
    Arrange();
}

void CrateManager::WatchVideoToResetRewardTimer()
{
    KRVAdHelper::AskForRewardedVideo(this, {.placement = PlacementOf(crate), .rewarded = [this] { CountVideo(); }});
}

void CrateManager::CountVideo()
{
    const CrateKind& kind = KindOf(crate);
    const int watched = kind.videos - kind.videosLeft + 1;
    bool isLast = false;
    counted::Video(kind.videosLeft, [&] {
        kind.videosLeft = kind.videos.Get(); // for the next one
        kind.isUnlockable = false;
        isLast = true;
        Unlock();
    });
    Arrange();
    videoCounted(crate, watched, isLast, PlacementOf(crate));
}

// ---- The free one

void FreeCrateManager::OnCreate()
{
    if (const auto clock = RewardSystem::Instance()) clock->StartUpdateTimer();
}

bool FreeCrateManager::IsThere() const { return RewardSystem::IsCrateThere(); }

void FreeCrateManager::Arrange()
{
    ShowButtons(IsThere());
    TimeRemainingPanel->SetActive(!IsThere());
}

void FreeCrateManager::OnFrame()
{
    CrateManager::OnFrame();
    if (TimeRemainingPanel->IsActive())
        TimerText->SetText(dates::WaitText(RewardSystem::Instance()->GetRemainingTime()));
}

void FreeCrateManager::Unlock()
{
    rewardSystemResetVideoCounter = rewardSystemResetVideoCounter + 1;
    RewardSystem::isCrateAvailablebyVideo = true;
}

void FreeCrateManager::Take() { RewardSystem::Instance()->Take(RewardSystem::isCrateAvailablebyVideo); }

// ---- The one for VIPs

void VIPCrateManager::OnCreate() { OpenScreens::Add(GameScreen::VipCrate, *this); }

bool VIPCrateManager::IsThere() const { return crates::IsVipThere(); }

void VIPCrateManager::Arrange()
{
    ShowButtons(IsThere());
    if (driveButton) driveButton->SetActive(!IsThere());
    if (carPromise) carPromise->SetActive(!ChooseCar().empty());
    StopRoutines();
    StartRoutine(FillStars());
}

// Those that are new come one by one.
Routine VIPCrateManager::FillStars()
{
    int shown = std::min(PreviousStarCount.Get(), LevelsWon.Get());
    ShowStars(shown);
    PreviousStarCount = LevelsWon.Get();
    if (shown < LevelsWon) co_await RealSeconds(starsBegin);
    while (shown < LevelsWon)
    {
        ShowStars(++shown);
        if (starSound) starSound->Play();
        co_await RealSeconds(0.35f);
    }
}

void VIPCrateManager::ShowStars(int count) const
{
    if (starsPanel) starsPanel->SetBars(std::min(count, crates::StarsForVip));
    stars_count_text->SetText(fmt::format("{}/{}", count, crates::StarsForVip));
}

void VIPCrateManager::Unlock()
{
    VIP_rewardsCount = VIP_rewardsCount + 1;
    IS_VIP_VIDEO_WATCHED = true;
}

// Whoever has both watched videos and passed lessons opens two.
void VIPCrateManager::Take()
{
    VIP_rewardsCount = std::max(VIP_rewardsCount - 1, 0);
    if (IS_VIP_VIDEO_WATCHED) return void(IS_VIP_VIDEO_WATCHED = false);
    if (LevelsWon >= crates::StarsForVip) LevelsWon = LevelsWon - crates::StarsForVip;
}

std::string VIPCrateManager::ChooseCar() const
{
    std::vector<std::string> locked;
    for (const std::string& car : Rewardedcars)
        if (CarDynamicData::Find(car) && !IsCarUnlocked(car)) locked.push_back(car);
    return locked.empty() ? "" : random::Pick(locked);
}

Amount VIPCrateManager::Draw()
{
    carToSelect.clear();
    if (!crates::HasCar()) return CrateManager::Draw();
    carToSelect = ChooseCar();
    if (carToSelect.empty()) return crates::DrawInsteadOfCar();
    UnlockCar(carToSelect);
    return {};
}

void VIPCrateManager::Reveal(const Amount& prize)
{
    if (carToSelect.empty()) return CrateManager::Reveal(prize);
    rewardsPanel->ShowCar(carToSelect, "rewards_crate_vip");
}

void StarCrateTask::OnStart()
{
    Write();
    CrateManager::opened.Add(this, [this](Crate, const Amount&) { Write(); });
}

void StarCrateTask::Write()
{
    auto* text = Get<LocaliseText>();
    text->Key = LevelsWon >= crates::StarsForVip ? "Store.StarCrate.Full"
                : levels::HasAllStars()          ? "Store.StarCrate.AllStars"
                                                 : "Store.StarCrate.About";
    text->Localise();
}
