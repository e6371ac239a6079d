#include "framework/free_prize/free_prize_manager.h"

#include "engine/core/time.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/game/game_manager.h"
#include "framework/items/coin_wallet.h"
#include "framework/items/player.h"
#include "framework/preferences/preferences_factory.h"

#include <fmt/chrono.h>
#include <iomanip>
#include <sstream>

namespace framework
{

SCENE_FIELDS(FreePrizeManager, DelayRangeToNextCountdown, TimeRangeToNextPrize, SaveAcrossRestarts, ValueRange,
             PrizeDialogClosedAudioClip, ContentPrefab, ContentAnimatorController, ContentShowsButtons)
SCENE_OPERATIONS(FreePrizeManager, StartNewCountdown, MakePrizeAvailable, ShowFreePrizeDialog)

namespace
{

using std::chrono::system_clock;

constexpr std::string_view CountdownKey = "FreePrize.NextCountdownStart", PrizeKey = "FreePrize.NextPrize";

void Store(std::string_view key, FreePrizeManager::Time time)
{
    PreferencesFactory::SetText(key, fmt::format("{:%m/%d/%Y %H:%M:%S}", fmt::gmtime(system_clock::to_time_t(time))));
}

// Keeps the time where none is stored, or none that can be read.
void Restore(std::string_view key, FreePrizeManager::Time& time)
{
    if (!PreferencesFactory::Has(key)) return;
    const std::string text = PreferencesFactory::GetText(key);
    std::tm date{};
    std::istringstream stream(text);
    if (stream >> std::get_time(&date, "%m/%d/%Y %H:%M:%S"))
        time = system_clock::from_time_t(timegm(&date));
    else
        log::Warning("{}: \"{}\" is no date", key, text);
}

FreePrizeManager::Duration TimeUntil(FreePrizeManager::Time time)
{
    return std::chrono::ceil<FreePrizeManager::Duration>(time - time::Date());
}

}

void FreePrizeManager::GameSetup()
{
    SingletonPersistant::GameSetup();
    if (!SaveAcrossRestarts || !PreferencesFactory::Has(CountdownKey)) return StartNewCountdown();
    NextCountdownStart = NextFreePrizeAvailable = time::Date();
    Restore(CountdownKey, NextCountdownStart);
    Restore(PrizeKey, NextFreePrizeAvailable);
    SetCurrentPrizeAmount();
}

void FreePrizeManager::SaveState()
{
    Store(CountdownKey, NextCountdownStart);
    Store(PrizeKey, NextFreePrizeAvailable);
    PreferencesFactory::Save();
}

void FreePrizeManager::SetCurrentPrizeAmount()
{
    CurrentPrizeAmount = random::Int(ValueRange.Min, std::max(ValueRange.Min, ValueRange.Max - 1));
}

void FreePrizeManager::StartNewCountdown()
{
    SetCurrentPrizeAmount();
    NextCountdownStart = time::Date() + Duration(DelayRangeToNextCountdown.RandomValue());
    NextFreePrizeAvailable = NextCountdownStart + Duration(TimeRangeToNextPrize.RandomValue());
    SaveState();
}

void FreePrizeManager::MakePrizeAvailable()
{
    NextCountdownStart = NextFreePrizeAvailable = time::Date();
    SaveState();
}

FreePrizeManager::Duration FreePrizeManager::GetTimeToPrize() const { return TimeUntil(NextFreePrizeAvailable); }

FreePrizeManager::Duration FreePrizeManager::GetTimeToCountdown() const { return TimeUntil(NextCountdownStart); }

void FreePrizeManager::ShowFreePrizeDialog()
{
    if (!IsPrizeAvailable() || IsShowingFreePrizeDialog()) return;
    dialog = DialogManager::Create("", {.Prefab = ContentPrefab, .AnimatorController = ContentAnimatorController});
    if (!dialog) return;
    dialog->Show({.Title = GlobalLocalisation::GetTextOrKey("FreePrize.Title"),
                  .Text = GlobalLocalisation::FormatText("FreePrize.Text1", {CurrentPrizeAmount}),
                  .Text2Key = "FreePrize.Text2",
                  .DoneCallback = {this, &FreePrizeManager::ShowFreePrizeDone},
                  .Buttons = ContentShowsButtons ? DialogButtonsType::Custom : DialogButtonsType::Ok});
}

void FreePrizeManager::ShowFreePrizeDone(DialogInstance&)
{
    {
        const PreferencesFactory::Together together; // or a start at the wrong moment pays it again
        coinWallet.UpdateCoinBalance(CurrentPrizeAmount);
        StartNewCountdown();
    }
    if (GameManager* game = GameManager::Instance(); game && PrizeDialogClosedAudioClip)
        game->PlayEffect(PrizeDialogClosedAudioClip);
}

}
