#include "play/hud/race_standings.h"

#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "play/level/game_play_manager.h"
#include "races/ai_player.h"

SCENE_FIELDS(RaceRow, Flag, Way, Points)
SCENE_FIELDS(RaceStandings, Panel, Player, Opponent, opponentName)
SCENE_NEEDS(RaceStandings, Panel, opponentName)

void RaceRow::Show(const WayToFinish& way, const RaceDriver& driver) const
{
    Way->fillAmount = way.Share();
    const int points = driver.Total(KRVGameConstants::HealthPoint);
    Points->SetText(fmt::format("{}%", ScorePercent(points)));
}

void RaceStandings::OnStart()
{
    Panel->SetActive(false);
    Player.Flag->sprite = KRVGameConstants::CurrentFlag();
    if (const AIPlayer* rival = KRVGameConstants::currentAIPlayer) opponentName->SetText(rival->Name());
}

void RaceStandings::OnFrame()
{
    constexpr float Pause = 0.2f; // seconds
    const auto level = GamePlayManager::Instance();
    const auto race = RaceProgress::Instance();
    const bool isRunning = level && race && race->IsRunning();
    if (Panel->IsActive() != isRunning) Panel->SetActive(isRunning);
    wait -= time::Delta();
    if (!isRunning || wait > 0) return;
    wait = Pause;
    const auto [player, opponent] = level->RaceDrivers();
    Player.Show(race->player, player);
    Opponent.Show(race->opponent, opponent);
}
