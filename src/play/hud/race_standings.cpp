#include "play/hud/race_standings.h"

#include "core/state/device.h"
#include "core/state/economy.h"
#include "core/state/remote_values.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "framework/localisation/format_text.h"
#include "framework/localisation/localise_components.h"
#include "play/kinds/race.h"
#include "races/ai_player.h"
#include "races/race_signs.h"
#include "rules/zones/judge.h"
#include "vehicle/drive/level_controller.h"

SCENE_FIELDS(RaceRow, Flag, Way, Points)
SCENE_FIELDS(RaceStandings, Panel, Player, Opponent, opponentName)
SCENE_NEEDS(RaceStandings, Panel, opponentName)
SCENE_FIELDS(BeltInRace, key)
SCENE_FIELDS(CostInRace)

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
    const auto race = RaceProgress::Instance();
    const Race* drive = Race::Current();
    const bool isRunning = LevelController::Instance() && drive && race && race->IsRunning();
    if (Panel->IsActive() != isRunning) Panel->SetActive(isRunning);
    wait -= time::Delta();
    if (!isRunning || wait > 0) return;
    wait = Pause;
    auto [player, opponent] = drive->Drivers();
    SayWhoIsThere(player, opponent);
    // He keeps all rules. Those that he only hasn't met yet, where the player is already, are no lead.
    const int all = MultiplayerAICarFollowSigns::PointsOfAll(), ahead = MultiplayerAICarFollowSigns::PointsAhead();
    const int met = static_cast<int>(race->player.Share() * static_cast<float>(all));
    opponent.points += std::max(met - (all - ahead), 0);
    // Nor is he shown to lead who comes behind a player without a mistake.
    const bool isBehind = race->opponent.Share() < race->player.Share();
    if (isBehind && judge::deeds.empty()) opponent.points = std::min(opponent.points, player.points);
    pointsShown = player.Total(KRVGameConstants::HealthPoint);
    Player.Show(race->player, player);
    Opponent.Show(race->opponent, opponent);
}

void RaceStandings::SayWhoIsThere(RaceDriver player, const RaceDriver& opponent)
{
    const bool isFirst = opponent.finish.count() > 0 && player.finish.count() == 0; // else the player is still stopping
    const AIPlayer* rival = KRVGameConstants::currentAIPlayer;
    if (!isFirst || !rival || std::exchange(isRivalThere, true)) return;
    player.points = opponent.points; // at best: he has kept all rules
    const int most = KRVGameConstants::HealthPoint;
    isLost = player.Total(most) <= opponent.Total(most);
    const std::string text =
        GlobalLocalisation::FormatText(isLost ? "Race.RivalHasWon" : "Race.RivalIsThere", {rival->Name()});
    judge::Instruct(Mood::Calm, Notice::Plain(text).Important());
}

void CostInRace::OnEnable()
{
    const auto standings = RaceStandings::Instance();
    before = standings ? standings->pointsShown : 0;
    cost = 1;
}

void CostInRace::OnFrame()
{
    const Race* race = Race::Current();
    if (!race || !LevelController::Instance()) return;
    cost = std::max(cost, before - race->Drivers().first.Total(KRVGameConstants::HealthPoint));
    Get<Text>()->SetText(fmt::format("−{}%", ScorePercent(cost)));
}

void BeltInRace::OnCreate()
{
    auto* label = Get<LocaliseText>();
    if (!label || !Race::Current()) return;
    const std::string late = std::exchange(label->Key, key);
    label->OnPreLocalise.Add(this, [](LocaliseText* text) {
        text->PreLocaliseValue =
            framework::FormatText(text->PreLocaliseValue, {ScorePercent(KRVGameConstants::SeatBeltPoints)});
    });
    judge::ruleBroken.Add(this, [=](const judge::Deed& deed, const Object*) {
        if (deed.rule != judge::Rule::SeatBelt) return;
        label->Key = late;
        label->Localise();
    });
}
