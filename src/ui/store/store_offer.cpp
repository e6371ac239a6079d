#include "ui/store/store_offer.h"

#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "economy/crates/crate_prizes.h"
#include "economy/reward_data.h"
#include "economy/scratch/scratch_cards.h"
#include "engine/core/field_types.h"
#include "freedrive/pass/entry_pass.h"
#include "levels/chapters.h"
#include "levels/level_data_manager.h"

SCENE_FIELDS(StoreOffer, kind, now, later, wait)
SCENE_NEEDS(StoreOffer, now, later, wait)
SCENE_FIELDS(StoreBlip)

using namespace KRVGameConstants;
using namespace std::chrono_literals;

namespace
{

const FreeReward& VideoOffer(StoreOffer::Kind kind)
{
    return *resources::Load<FreeReward>(kind == StoreOffer::Kind::Keys ? "FreeRewardData/FreeReward_KEYS"
                                                                       : "FreeRewardData/FreeReward_BLUEPRINTS");
}

std::string WaitFor(StoreOffer::Kind kind)
{
    using enum StoreOffer::Kind;
    if (kind == FreeDrive && IsChapterUnlocked(ChapterMode::FreeDrive)) return dates::WaitText(entry_pass::Remaining());
    if (kind == FreeDrive)
    {
        const auto* chapter = dynamic_cast<const YVBChapter*>(WorldOf(ChapterMode::FreeDrive));
        return chapter ? GlobalLocalisation::FormatText("Store.FreeDrive.Locked", {chapter->LevelNumberToUnlock()})
                       : "";
    }
    if (kind == StarCrate) return fmt::format("{}/{} <sprite=UI/Icons/Star>", LevelsWon.Get(), crates::StarsForVip);
    const auto clock = RewardSystem::Instance();
    if (!clock) return "";
    return dates::WaitText(kind == ScratchCard                  ? scratch_cards::Left()
                           : kind == Keys || kind == Blueprints ? VideoOffer(kind).RestLeft()
                                                                : clock->GetRemainingTime());
}

}

bool StoreOffer::IsThere(Kind kind)
{
    switch (kind)
    {
    case Kind::Gift: return RewardSystem::IsGiftThere();
    case Kind::Crate: return RewardSystem::IsCrateThere();
    case Kind::StarCrate: return crates::IsVipThere();
    case Kind::ScratchCard: return scratch_cards::HasCard();
    case Kind::Keys:
    case Kind::Blueprints: return VideoOffer(kind).IsThere();
    case Kind::FreeDrive: return IsChapterUnlocked(ChapterMode::FreeDrive) && entry_pass::MayDrive();
    }
    return true;
}

void StoreOffer::OnFrame()
{
    const bool isThere = IsThere();
    now->SetActive(isThere);
    later->SetActive(!isThere);
    if (!isThere) wait->SetText(WaitFor(kind));
}

bool StoreBlip::HasNews() const { return StoreOffer::IsThere(StoreOffer::Kind::ScratchCard); }
