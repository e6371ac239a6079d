#include "freedrive/pass/entry_pass.h"

#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/room_settings.h"
#include "economy/experience/reward_unlock_config.h"
#include "economy/gifts/kept_wait.h"

using namespace OpenWorldVariables;

namespace
{

KeptWait Pause{"FreeDriveInterval_isTimerActive", "FreeDriveInterval_startTime"}; // IsTimerActive tells the screens
Stored<int> FirstWaitIsOver{"entry_ow_ftue", 0};
Stored<bool> IsPaid{"FreeDriveInterval_isPaid", false};

RewardSystem::Wait WholeWait(bool isFirst = !FirstWaitIsOver.IsSet())
{
    const float minutes = isFirst ? OpenWorldentry_first_timer : OpenWorldentry_second_timer;
    return std::chrono::duration_cast<RewardSystem::Wait>(std::chrono::duration<double, std::ratio<60>>(minutes));
}

void Leave()
{
    FirstWaitIsOver = 1;
    entry_pass::StartTimer();
}
ANSWERS(FreeDriveLeft, Leave)

}

void entry_pass::StartTimer()
{
    if (!Pause.IsRunning()) Pause.Begin();
}

RewardSystem::Wait entry_pass::Remaining() { return Pause.Left(WholeWait()); }

int entry_pass::Minutes() { return static_cast<int>(std::chrono::ceil<std::chrono::minutes>(WholeWait()).count()); }

RewardSystem::Wait entry_pass::AfterLeaving()
{
    const bool hasWait = OpenWorldentry_first_timer > 0 && OpenWorldentry_coins_count <= 0; // else it is paid for
    if (!hasWait || IsOpen()) return {};
    return Pause.IsRunning() ? Pause.Left(WholeWait(false)) : WholeWait(false);
}

bool entry_pass::EndIfOver()
{
    if (!Pause.IsRunning() || Remaining() > RewardSystem::Wait{}) return false;
    const preferences::Together end;
    FirstWaitIsOver = 1;
    Pause.End();
    KRVGameConstants::OpenworldGamePlayCount = 0;
    return true;
}

void entry_pass::Open() { IsPaid = true; }
bool entry_pass::IsOpen() { return IsPaid; }
bool entry_pass::MayDrive() { return IsOpen() || !Pause.IsRunning() || Remaining() <= RewardSystem::Wait{}; }
void entry_pass::Use() { IsPaid = false; }

void entry_pass::Enter()
{
    const preferences::Together entry;
    EndIfOver();
    StartTimer();
    Open();
}

void entry_pass::ReadPrices()
{
    RewardUnlockConfigSO prices;
    if (OpenWorldUnlockData != "") prices.Init(OpenWorldUnlockData);
    if (prices.data.empty()) return;
    const preferences::Together taken;
    OpenWorldentry_first_timer = static_cast<float>(prices.CountForKey("first_entry_time"));
    OpenWorldentry_second_timer = static_cast<float>(prices.CountForKey("second_entry_time"));
    OpenWorldentry_videos_count = prices.CountForKey("videos_count");
    OpenWorldentry_coins_count = prices.CountForKey("coins_count");
}
