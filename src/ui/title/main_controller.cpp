#include "ui/title/main_controller.h"

#include "core/services/date_master.h"
#include "core/state/cars.h"
#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "core/state/settings.h"
#include "economy/score_manager.h"
#include "engine/app/app.h"
#include "engine/app/screen.h"
#include "engine/core/time.h"
#include "engine/net/http.h"
#include "engine/render/renderer.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(MainController)
SCENE_OPERATIONS(MainController, TotalStarCalculator, OnNotificationReceived, localNotificationWasReceivedEvent)

using namespace KRVGameConstants;
using KRVFirebaseHelper::UserProperty;

namespace
{
// What a device of each kind is asked for.
constexpr struct
{
    int quality, framesPerSecond;
} Tiers[] = {{6, 30}, {7, 30}, {8, 60}};

void CountDaysInARow()
{
    static Stored<std::string> lastSavedDate{"lastSavedDateString", ""};
    const int days = DateMaster::Instance()->ConsecutiveDays();
    if (days == 1)
    {
        ConsecutiveDay = ConsecutiveDay + 1;
        UserProperty("consec_days_played", std::to_string(ConsecutiveDay));
    }
    else if (days > 1)
    {
        UserProperty("days_since_lastplay", std::to_string(ConsecutiveDay));
        ConsecutiveDay = 0;
    }
    const std::string today = dates::ToClockText(dates::Midnight(time::Date()));
    // West of the date line it may be yesterday once more.
    if (days != -1 && lastSavedDate.Get() != today) lastSavedDate = today;
}

// Online, these come once the values from outside are there.
void GrantStartingBalances()
{
    const std::pair<const char*, int> balances[] = {{KEY_COINBALANCE, DefaultCoinBalance},
                                                    {KEY_BLUEPRINTBALANCE, DefaultBPBalance},
                                                    {KEY_KEYSBALANCE, DefaultKeyBalance}};
    for (auto [key, amount] : balances)
        if (!preferences::Has(key)) preferences::SetInt(key, amount);
    preferences::Save();
}

void GreetPlayer()
{
    static Stored<bool> unlockOlderCar{"UnlockOlderCar", false};
    isNewUser = !preferences::Has("YouAreOld");
    if (!isNewUser && !unlockOlderCar) UnlockCar(DefaultCar);
    unlockOlderCar = true;
    AnalyticsEvent("users").With(isNewUser ? "new_users" : "updated_users", "tap").SendWithNext();
    if (isNewUser && !net::IsOnline()) GrantStartingBalances();
}
}

void MainController::OnCreate()
{
    QLevel = GetQualityLevel();
    render::SetQuality(Tiers[QLevel].quality);
    app::SetFrameRate(Tiers[QLevel].framesPerSecond);
}

void MainController::OnStart()
{
    Initialise();
    chapterMode = ChapterMode::Career;
    IsTestDriveDone = true;
}

void MainController::Initialise()
{
    SessionCounter = SessionCounter + 1;
    isPhoneX = screen::Width() >= 2 * screen::Height();
    if (!IsCarUnlocked(DefaultCar).IsSet()) UnlockCar(DefaultCar);
    if (CarDynamicData::Find(CurrentCar) && !MayDrive(CurrentCar)) // a save that was damaged, or tampered with
        car_turn::Choose(MayDrive(PreviousSelectedCar) ? PreviousSelectedCar.Get() : DefaultCar);

    AnalyticsEvent("app_open")
        .With("version", ApplicationVersion())
        .With("session_count", SessionCounter.Get())
        .SendWithNext();
    AnalyticsEvent("internet").With("Action", net::IsOnline() ? "1" : "0").SendWithNext();
    AnalyticsEvent("session_count").With("Count", SessionCounter.Get()).SendWithNext();
    UserProperty("session_count", std::to_string(SessionCounter));
    UserProperty("total_coins_balance", std::to_string(ScoreManager::GetCoinBalance()));
    if (KRVGDPRPopupShown) UserProperty("advertising_id", advertising_ID); // only after the player has agreed

    CountDaysInARow();
    GreetPlayer();
}
