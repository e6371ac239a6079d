#include "older/levels/game_over_handler.h"

#include "core/once.h"
#include "core/services/date_master.h"
#include "core/state/device.h"
#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "engine/net/http.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "framework/items/game_helper.h"
#include "framework/localisation/global_localisation.h"
#include "levels/level_data_manager.h"
#include "older/levels/daily_reward.h"
#include "services/ad_helper.h"
#include "services/rewarded_ad_placements.h"

SCENE_FIELDS(GameOverHandler, LevelStatusText, coinsEarnedText, bonusEarnedText, rewardText, damagedText, star, StarON,
             StarOff, score, coinsUpdated, duration, nextButton, objectsToHideForFreeDrive, freeDriveButtonsPanel,
             coinsMultiplierButton, giftButton, FreeDrivePopUp, starsForFreeDrive, RateUSButton, RateUsPanel,
             FeedbackPanel, pogoRawImage, pogoClickURL)
SCENE_OPERATIONS(GameOverHandler, OpenLevelSelect, OpenChapterSelect, OpenNextLevel, Replay, Garage, PlayNext,
                 OpenLevels, DoubleCoins, OpenGifts, DriveNowFreeDrive, LaterFreeDrive, RateUs, RateUsNow, RateUsLater,
                 FeedbackButton, Pogo)

using namespace KRVGameConstants;

namespace
{

Stored<bool> isFreeDriveOpen{"IsFreeDriveUnlocked", false};

void Write(const Ref<Text>& on, const std::string& text)
{
    if (on) on->SetText(text);
}

// As the designer has placed it in a window of its own.
void WriteStatus(const Ref<Text>& on, const char* key, Vector2 position)
{
    if (!on) return;
    on->SetText(GlobalLocalisation::GetTextOrKey(key));
    if (auto* box = on->Get<Box>()) box->position = position;
}

}

void GameOverHandler::OnCreate()
{
    if (!_inst) _inst = this;
    score = driveResult.purseBefore.value_or(ScoreManager::GetCoinBalance());
    Show(giftButton, DailyReward::currentDay < DailyReward::Days && net::IsOnline());
    older_drives::End(*this);
}

void GameOverHandler::OnStart()
{
    const bool isFreeDrive = gameMode == GameMode::Open_World;
    StartRoutine(CountTo(ScoreManager::GetCoinBalance()));
    LevelMenu::OnStart();
    if (pogoRawImage) pogoRawImage->Owner().Parent()->SetActive(otherGame.Show(*pogoRawImage));
    pogoClickURL = otherGame.Link();
    for (const auto& each : objectsToHideForFreeDrive) Show(each, !isFreeDrive);
    Show(freeDriveButtonsPanel, isFreeDrive);
    if (auto* next = nextButton ? nextButton->Get<Button>() : nullptr)
        next->SetInteractable(levels::IsNextUnlocked() || GameHelper::IsCurrentLevelLastInWorld());
    driveResult.Level_win_lose ? ShowWin() : ShowLoss();
    Show(RateUSButton, false);
    results::CheckForInterstitial();
}

void GameOverHandler::ShowWin()
{
    constexpr const char* ByStars[]{"WANT TO TRY AGAIN?", "WANT TO TRY AGAIN?", "YOU CAN DO BETTER!", "WELL DONE!"};
    const int stars = Clamp(driveResult.currentStarCount, 0, 3);
    WriteStatus(LevelStatusText, ByStars[stars], {0, 82.7f});
    WriteCoins(driveResult.ExtraEarnings);
    Write(bonusEarnedText, GlobalLocalisation::FormatText("Bonus - {0}", {driveResult.bonusCoinsEarned}));
    Show(damagedText, false);
    Show(coinsMultiplierButton, driveResult.ExtraEarnings > 0);
    for (int i = 0; i < std::ssize(star); ++i)
    {
        Show(star[i], true);
        if (auto* image = star[i] && stars > 0 ? star[i]->Get<Image>() : nullptr)
            image->sprite = i < stars ? StarON : StarOff;
    }
    OfferMore();
}

void GameOverHandler::ShowLoss()
{
    const bool isFreeDrive = gameMode == GameMode::Open_World;
    if (!isFreeDrive && older_drives::HasLostOften() && nextButton) nextButton->Get<Button>()->SetInteractable(true);
    for (const auto& text : {coinsEarnedText, bonusEarnedText, rewardText}) Write(text, "");
    const char* reason = driveResult.gameOverByPedestrian ? "Older.Ouch"
                         : driveResult.gameOverByTrains   ? "Older.Oops"
                                                          : "LEVEL FAILED!";
    WriteStatus(LevelStatusText, reason, {9.4f, -14});
    if (LevelStatusText) LevelStatusText->maxSize = LevelStatusText->size = 25;
    Show(damagedText, true);
    Show(coinsMultiplierButton, false);
    for (const auto& each : star) Show(each, false);
}

// One question at a time.
void GameOverHandler::OfferMore()
{
    const auto date = DateMaster::Instance();
    const int day = date ? date->returnDays() : 1;
    if (!isFreeDriveOpen && CollectedStars >= starsForFreeDrive && Once("OlderFreeDriveOffered"))
        return Show(FreeDrivePopUp, true);
    const bool asks = !RateUsLink().empty() && !RateUsDone && !GetRateUs_PopUpShownStatusForDay(day);
    if (!asks || driveResult.currentStarCount < 3) return;
    SetRateUs_PopUpShownStatusForDay(day, true);
    Show(RateUsPanel, true);
}

// ---- Coins

void GameOverHandler::WriteCoins(int coins) const
{
    Write(coinsEarnedText, fmt::format("{} <sprite=UI/Icons/Coin>", coins));
}

void GameOverHandler::OnFrame()
{
    if (coinsUpdated)
        LevelMenu::OnFrame();
    else if (coinBalance)
        coinBalance->SetText(score);
}

Routine GameOverHandler::CountTo(int target)
{
    coinsUpdated = false;
    const int start = score;
    for (float elapsed = 0; elapsed < static_cast<float>(duration); elapsed += time::Delta())
    {
        score = start + static_cast<int>(static_cast<float>(target - start) * elapsed / static_cast<float>(duration));
        co_await NextFrame();
    }
    score = target;
    coinsUpdated = true;
}

void GameOverHandler::DoubleCoins()
{
    KRVAdHelper::AskForRewardedVideo(
        this, {.placement = RewardedAdPlacements::Reward_Video, .rewardedAndClosed = [this] { PayAgain(); }});
}

void GameOverHandler::PayAgain()
{
    Show(coinsMultiplierButton, false);
    PayOut({PriceOptions::COINS, driveResult.ExtraEarnings});
    WriteCoins(driveResult.ExtraEarnings * 2);
    StopRoutines();
    StartRoutine(CountTo(ScoreManager::GetCoinBalance()));
}

// ---- The way on

void GameOverHandler::OpenLevelSelect() { isIntroXPAnimPlayed = false; }
void GameOverHandler::OpenChapterSelect() { isIntroXPAnimPlayed = false; }
void GameOverHandler::OpenNextLevel() { isIntroXPAnimPlayed = false; }

void GameOverHandler::Replay()
{
    isIntroXPAnimPlayed = false;
    older_drives::Again();
}

void GameOverHandler::Garage()
{
    isIntroXPAnimPlayed = false;
    constexpr double Rest = 1; // seconds
    if (time::SinceSceneLoad() > Rest) scenes::Load(SceneName::GARAGE);
}

void GameOverHandler::DriveNowFreeDrive()
{
    Show(FreeDrivePopUp, false);
    isFreeDriveOpen = true;
    scenes::Load("LevelSelect_FreeMode");
}

void GameOverHandler::RateUs() { net::IsOnline() ? app::OpenWebPage(RateUsLink()) : ShowNoInternetPopup(); }

void GameOverHandler::RateUsNow()
{
    Show(RateUsPanel, false);
    if (net::IsOnline()) RateUsDone = true;
    RateUs();
}

// ---- For others

std::string GameOverHandler::GetDuration() const
{
    constexpr int Step = 30, Last = 300;
    const auto seconds = static_cast<float>(time::SinceSceneLoad());
    if (seconds > Last) return "300+";
    const int end = std::max(static_cast<int>(std::ceil(seconds / Step)), 1) * Step;
    if (end == Last) return "270 - 300";
    return fmt::format("{} - {}", end == Step ? 0 : end - Step + 1, end);
}

std::unique_ptr<Sprite> GameOverHandler::GetSpriteFromResources(const std::string& name)
{
    auto* texture = resources::Load<Texture>(name);
    return texture ? Sprite::Of(*texture) : nullptr;
}
