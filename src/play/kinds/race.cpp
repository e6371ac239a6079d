#include "play/kinds/race.h"

#include "core/state/drive_result.h"
#include "core/state/economy.h"
#include "core/state/level_tables.h"
#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "economy/currency.h"
#include "economy/score_manager.h"
#include "engine/core/scene.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/items/game_helper.h"
#include "framework/items/level_manager.h"
#include "play/hud/in_game_hud.h"
#include "play/hud/race_standings.h"
#include "play/hud/ui_manager.h"
#include "play/kinds/mistake.h"
#include "play/level/count_down_timer.h"
#include "play/level/end_level_event.h"
#include "play/level/game_play_manager.h"
#include "races/ai_stats.h"
#include "races/challenge_data.h"
#include "races/race_displays.h"
#include "races/race_mode.h"
#include "races/race_signs.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"
#include "vehicle/drive/level_sound.h"

using namespace KRVGameConstants;

Race::Race()
{
    isLesson = false;
    waitsForBelt = false; // its card has asked for it, and the opponent sets off
    atGoal = AllGameStates::GAMEEND;
    menu = MENUSTATE::Challenge_Menu;
    menuName = "W3.Name";
}

Race* Race::Current() { return dynamic_cast<Race*>(&ThisDrive()); }

void Race::Begin()
{
    *this = {};
    ScoreManager::SetAIPointsBalance(0);
    ScoreManager::SetPlayerPointsBalance(0);
}

void Race::Dress(UIManager& hud) const
{
    hud.pauseIcon->sprite = resources::Load<Sprite>("UI/Icons/Close"); // it leaves
    KRVAdHelper::ToggleBanner(false);                                  // its card is read first
}

void Race::Introduced(GamePlayManager&)
{
    if (IsInGameBannerOn() == 1) KRVAdHelper::ToggleBanner(true);
    LevelController::raceIntroduced();
}

void Race::Describe(AnalyticsEvent& begins) const
{
    DriveKind::Describe(begins);
    const auto* level = LevelManager::Level();
    if (!level) return;
    begins.With("rule_1", "seatbelt");
    for (size_t i = 0; i < std::min<size_t>(level->signNames.size(), 2); ++i)
        begins.With("rule_" + std::to_string(i + 2), level->signNames[i].GetValue("English"));
}

// ---- Its points

namespace
{
constexpr int FullHealth = 4; // of each car, whatever it can take

int HealthOf(const LevelController& level)
{
    return static_cast<int>(
        std::ceil(static_cast<float>(level.currentDamage) / static_cast<float>(level.maxDamage) * FullHealth));
}
}

void Race::Drive()
{
    // Until now it could be left, or the game closed, and its entry was still paid.
    if (!std::exchange(hasSetOff, true) && currentRaceModeData) currentRaceModeData->PaidEntries() = 0;
    ForgiveDebt();
    MakeGood();
}

// Nobody has less than nothing: the next rule that is kept counts.
void Race::ForgiveDebt()
{
    const int owed = Player_noOfRulesNotFollowed() - forgiven;
    const int has = ScoreManager::GetPlayerPointsBalance() + HealthOf(*LevelController::Instance()) * HealthPoint;
    if (owed > 0) forgiven += std::max(owed - has, 0);
}

// A sign that is kept makes good for one that was missed, so two of them at the beginning don't decide a race. So it does for a
// belt that was forgotten, once it is on.
void Race::MakeGood()
{
    const int points = ScoreManager::GetPlayerPointsBalance();
    const auto missed = std::ranges::count_if(judge::deeds, [](const judge::Deed& deed) {
        return deed.rule == judge::Rule::Lights || deed.rule == judge::Rule::Stop ||
               (deed.rule == judge::Rule::SeatBelt && GamePlayManager::Instance()->cockpit.Belt().IsOn());
    });
    if (points <= std::exchange(pointsBefore, points) || madeGood >= missed) return;
    ++madeGood;
    judge::Instruct(Mood::Happy, Notice::Of("Race.MadeGood"));
}

bool Race::CostsStar(const judge::Deed&) const
{
    const RaceDriver player = Drivers().first;
    return player.points + player.health * HealthPoint >= player.mistakes;
}

std::pair<RaceDriver, RaceDriver> Race::Drivers() const
{
    const int number = CurrentLevelNumber();
    const auto multiplier = [&](const char* table) {
        return LevelTable<float>(ChapterMode::Challenge, table).Of(number, 1);
    };
    // Each sign of the city pays, but a longer way is no better than the race's own.
    const int most = SeatBeltPoints + MultiplayerAICarFollowSigns::PointsOfAll();
    const auto rival = AIStats::Instance();
    return {{.points = std::min(ScoreManager::GetPlayerPointsBalance() + madeGood * RoadSignsPoints, most),
             .mistakes = std::max(Player_noOfRulesNotFollowed() - forgiven - madeGood, 0),
             .health = HealthOf(*LevelController::Instance()),
             .multiplier = multiplier("_player_multiplier"),
             .finish = driveResult.PlayerFinishTime},
            {.points = ScoreManager::GetAIPointsBalance(),
             .health = rival ? rival->CurrentHealth() : 0,
             .multiplier = multiplier("_ai_multiplier"),
             .finish = driveResult.AIFinishTime}};
}

// ---- Its end

// Were it over now. A crash decides the race, whatever the points.
RaceOutcome Race::Decide() const
{
    if (driveResult.gameOverByPedestrian || driveResult.gameOverByTrains || driveResult.gameOverByDamage)
        return {ScoreManager::GetPlayerPointsBalance(), ScoreManager::GetAIPointsBalance()};
    // An opponent that is still on the way gets the points of the signs ahead, too. Else speeding would win.
    auto [player, opponent] = Drivers();
    opponent.points += MultiplayerAICarFollowSigns::PointsAhead();
    RaceOutcome race = DecideRace(player, opponent, HealthPoint);
    const auto hud = DrivingHud::Instance();
    if (hud && (hud->winLevelPressed || hud->LoseLevelPressed)) race.isWon = hud->winLevelPressed;
    return race;
}

void Race::Close(GamePlayManager& level)
{
    const preferences::Together result;
    level.CloseDrive();
    if (question) question->Done(); // a "yes" would lead past the result
    const RaceOutcome race = Decide();
    ScoreManager::SetPlayerPointsBalance(race.playerPoints);
    ScoreManager::SetAIPointsBalance(race.opponentPoints);
    drive::Ended(race.isWon, race.isDecidedByTime);
    const auto [player, opponent] = Drivers();
    drive::RacedCars(player.health * HealthPoint, opponent.health * HealthPoint);
    Stored<bool>("M_L_" + std::to_string(CurrentLevelNumber()) + "_Win", false) = race.isWon;
    if (currentRaceModeData)
        currentRaceModeData->PaidEntries() = race.isWon ? 0 : 1; // it may be tried again, also later
}

int Race::CupWon() { return driveResult.Level_win_lose && currentRaceModeData ? currentRaceModeData->PrizeValue() : 0; }

// Where a lesson has to open the next race first, and nothing waits for the player at the races.
bool Race::LeadsOn() const
{
    const auto ladder = ChallengeData::Instance();
    return ladder && ladder->challengeLevelsList.empty() && ladder->NextRow() && !ladder->IsChallengeRewardAvailable;
}

static Routine LeaveFinish()
{
    if (const auto signal = CountDownTimer::Instance()) co_await signal->Finish();
    scenes::Load("RaceResults");
}

// Its own prize and that of a cup are in the purse before a screen tells of them.
void Race::Win(GamePlayManager& level)
{
    const preferences::Together result;
    Close(level);
    if (driveResult.Level_win_lose)
    {
        drive::EarnedPrize(ChallengeData::PrizeOf(CurrentLevelNumber()));
        PayOut({PriceOptions::COINS, driveResult.MultiPlayerEarnedCoins + CupWon()});
    }
    LevelController::raceEnded(driveResult.Level_win_lose);
    GameHelper::ProcessCurrentLevelComplete();
    level.StartRoutine(LeaveFinish());
}

void Race::Wreck(GamePlayManager& level)
{
    Close(level);
    scenes::Load("RaceResults");
}

// ---- What it has cost

namespace
{

// What keeping it would have paid.
int PayOf(judge::Rule rule)
{
    switch (rule)
    {
    case judge::Rule::SeatBelt: return SeatBeltPoints;
    case judge::Rule::Lights: return TrafficSignalPoints;
    case judge::Rule::Stop: return RoadSignsPoints;
    default: return 0;
    }
}

// Puts what the race has missed into the lines of what has cost it, and returns the rest. The opponent has kept all rules.
int ChargeRace(std::vector<Mistake>& lines)
{
    const int forTime = driveResult.isDecidedByTime, car = FullHealth * HealthPoint;
    int left = ScoreManager::GetAIPointsBalance() - driveResult.AICarPoints + car -
               ScoreManager::GetPlayerPointsBalance() + (driveResult.Level_win_lose ? forTime : -forTime);
    const auto charge = [&](const judge::Deed& deed, int points) {
        const int cost = std::clamp(points, 0, std::max(left, 0)); // nobody has less than nothing
        if (cost > 0) LineOf(lines, deed).cost += cost;
        left -= cost;
    };
    charge({judge::Rule::Crash, "", {}, 0, 0, "Advice.Crash"}, car - driveResult.playerCarPoints);
    for (const judge::Deed& deed : judge::deeds) charge(deed, 1);
    for (const judge::Deed& deed : judge::deeds) charge(deed, PayOf(deed.rule));
    // Just after a mistake, no sign pays.
    for (const judge::Deed& deed : judge::deeds) charge(deed, RoadSignsPoints);
    return left;
}

// The last line takes what the others leave, so that they add up.
void AddRest(std::vector<Mistake>& lines, size_t most, int rest)
{
    if (rest <= 0 && lines.size() <= most) return;
    for (; lines.size() >= most; lines.pop_back()) rest += lines.back().cost;
    if (rest > 0) lines.push_back({{judge::Rule::Any, "", {}, 0, 0, "Race.Missed"}, rest});
}

}

std::vector<Mistake> Race::Mistakes(size_t most) const
{
    std::vector<Mistake> lines;
    for (const judge::Deed& deed : judge::deeds) LineOf(lines, deed); // also those that found no point to take
    const int rest = ChargeRace(lines);
    std::ranges::stable_sort(lines, {},
                             [](const Mistake& one) { return std::pair(-one.cost, judge::RankOf(one.deed.rule)); });
    AddRest(lines, most, rest);
    return lines;
}

std::string Race::Price(int cost) const { return fmt::format("−{}%", ScorePercent(cost)); }

// ---- Whether to leave it

namespace
{

bool HasRaceToBegin() { return LevelController::Instance()->currentGameState == AllGameStates::WAITING; }

bool IsRaceLost()
{
    const auto standings = RaceStandings::Instance();
    return standings && standings->isLost;
}

// The other driver is the computer's: he waits, too.
void HoldRace(bool on)
{
    const auto manager = LevelManager::Instance();
    if (!manager || manager->IsLevelPaused == on) return;
    on ? manager->PauseLevel(false) : manager->ResumeLevel();
    if (!InGameHUD::Instance()) level_sound::muteEffects(on); // behind its card the road is silent anyway
}

}

void Race::Pause(UIManager& hud)
{
    if (question) return;
    HoldRace(true);
    const char* text = HasRaceToBegin()      ? "RaceExitPopup.Before"
                       : IsRaceLost()        ? "RaceExitPopup.Lost"
                       : currentRaceModeData ? "RaceExitPopup.Cup" // which was paid for
                                             : "RaceExitPopup.Message";
    question = DialogManager::Show("RaceExitPopup",
                                   {.TitleKey = "RaceExitPopup.Title",
                                    .TextKey = text,
                                    .DoneCallback = {&hud, [this](DialogInstance& dialog) { Answered(dialog); }},
                                    .Buttons = DialogButtonsType::YesNo});
    question->Owner().Add<RaceExitEvents>();
}

void Race::Answered(const DialogInstance& dialog)
{
    HoldRace(false);
    const bool leaves = dialog.DialogResult == DialogResultType::Yes;
    const auto* events = dialog.Get<RaceExitEvents>();
    leaves ? events->YesButton() : events->NoButton();
    if (!leaves) return;
    if (IsRaceLost()) return void(LevelController::Instance()->currentGameState = atGoal);
    if (const auto adverts = KRVAdHelper::Instance()) adverts->CheckForInterstitial();
    EndLevelEvent().Customisation().Balances().Send("abondon_pause");
    scenes::Load(Main_Menu());
}

void Race::PlayerLooks(bool isHere)
{
    if (!question) HoldRace(!isHere);
}
