#include "ui/races/race_mode_button.h"

#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/not_enough.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "engine/net/http.h"
#include "framework/game/game_manager.h"
#include "levels/level_data_manager.h"
#include "races/challenge_data.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"
#include "services/video_countdown.h"

using namespace KRVGameConstants;

SCENE_FIELDS(RaceModeButton, Mode, ModeName, LevelName, Signs, PrizeValue, CoinValue, VideoValue)
SCENE_NEEDS(RaceModeButton, ModeName, LevelName, Signs, PrizeValue, CoinValue, VideoValue)
SCENE_OPERATIONS(RaceModeButton, CoinsToEnter, WatchVideoToEnter)

namespace
{
std::string NameOf(RaceModes mode) { return text::ToLower(EnumName(mode)); }

}

void RaceModeButton::OnCreate()
{
    const auto numbers = LevelNumbers(ChapterMode::Challenge);
    currentLevelNumber = std::clamp(ModeData().GetNextLevelNumber(), numbers.Min, numbers.Max);
    Initialise();
    GameManager::SafeAddListener<LocalisationChangedMessage>(this, &RaceModeButton::Initialise);
}

RaceMode& RaceModeButton::ModeData() const
{
    return *resources::Load<RaceMode>(fmt::format("RaceMode/RaceMode_{}", static_cast<int>(Mode) + 1));
}

const char* RaceModeButton::Placement() const
{
    return Mode == RaceModes::SKILLED ? RewardedAdPlacements::Multiplayer_Video_Skilled
                                      : RewardedAdPlacements::Multiplayer_Video_Seasoned;
}

void RaceModeButton::Initialise() const
{
    const RaceMode& mode = ModeData();
    ModeName->SetText(mode.ModeName());
    const World* races = WorldOf(ChapterMode::Challenge);
    const Level* level = races && races->Levels ? races->Levels->GetItem(currentLevelNumber) : nullptr;
    LevelName->SetText(level ? level->Name() : "");
    if (level) Signs->Show(*level);
    const int race = currentLevelNumber - FirstLevelOf(ChapterMode::Challenge) + 1;
    const auto format = [](const char* key, int coins) {
        return LocalisableText::CreateLocalised(key).FormatValue({coins});
    };
    const int prize = ChallengeData::PrizeOf(race) + mode.PrizeValue(); // the cup's comes on top of the race's own
    PrizeValue->SetText(format("Race.Prize", prize));
    const bool isPaid = mode.PaidEntries() > 0;
    CoinValue->SetText(format(isPaid ? "Race.EntryPaid" : "Race.Entry", mode.CoinsRequired()));
    VideoValue->Owner().Parent()->SetActive(!isPaid);
    VideoValue->SetText(counted::Text(mode.VideosRemaining(), "ChapterUnlockPopup.FreeDriveWatchAdText"));
}

void RaceModeButton::CoinsToEnter()
{
    if (!net::IsOnline()) return ShowNoInternetPopup();
    const RaceMode& mode = ModeData();
    if (mode.PaidEntries() > 0) return LoadLevel();
    const Amount price{PriceOptions::COINS, mode.CoinsRequired()};
    std::optional<std::string> origin;
    {
        const preferences::Together entry;
        origin = Spend(price, SpentOn::Chapters);
        if (origin) mode.PaidEntries() = 1;
    }
    if (!origin)
        return ShowNotEnoughCurrencyPopUp(
            price,
            {.type = "chapter", .itemName = text::ToLower(EnumName(gameMode.Get())), .itemCategory = NameOf(Mode)});
    LoadLevel();
    paid(Mode, price.count, *origin);
}

void RaceModeButton::WatchVideoToEnter()
{
    KRVAdHelper::AskForRewardedVideo(this, {.placement = Placement(),
                                            .rewarded = [this] { EntrybyAds(); },
                                            .noAds = [] { hasNoVideo("no_ads"); },
                                            .noInternet = [] { hasNoVideo("no_internet"); }});
}

void RaceModeButton::EntrybyAds()
{
    const RaceMode& mode = ModeData();
    Stored<int> left = mode.VideosRemaining();
    counted::Limit(left, mode.VideoCountRequired());
    const int watched = mode.VideoCountRequired() - left + 1;
    counted::Video(left, [&] {
        mode.PaidEntries() = 1;
        left.Reset(); // for the next time
        LoadLevel();
    });
    videoCounted(watched);
    Initialise();
}

void RaceModeButton::LoadLevel()
{
    chosen(Mode);
    levels::Load(currentLevelNumber - FirstLevelOf(ChapterMode::Challenge) + 1, ChapterMode::Challenge);
    currentRaceMode = Mode;
    currentRaceModeData = ModeData();
}
