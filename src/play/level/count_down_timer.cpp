#include "play/level/count_down_timer.h"

#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "play/level/game_play_manager.h"
#include "vehicle/cameras/cinematic_camera.h"
#include "vehicle/cameras/my_car_camera.h"
#include "vehicle/drive/driving_hud.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(CountDownTimer, Count, CounterText, End, Panel, beforeStart, finishText, counted, started)
SCENE_NEEDS(CountDownTimer, CounterText, End, Panel, beforeStart, counted, started)
SCENE_OPERATIONS(CountDownTimer, InitCountDown, EndFilm)

void CountDownTimer::OnCreate()
{
    Newest::OnCreate();
    Panel->SetActive(false);
    CounterText->SetText("");
    End->SetText("");
    LevelController::raceIntroduced.Add(this, &CountDownTimer::InitCountDown);
}

void CountDownTimer::InitCountDown()
{
    if (const auto hud = DrivingHud::Instance()) hud->HideOnScreenUI();
    Panel->SetActive(true);
    StartRoutine(StarCountDown());
}

void CountDownTimer::EndFilm()
{
    if (const auto film = CarCameraSystem_Cenimatic::Instance()) film->End();
    Count = std::min(Count, 1);
}

// The opponent's car waits for the level by itself.
Routine CountDownTimer::StarCountDown()
{
    const Ref<VehicleControl> car = GamePlayManager::Instance()->myCar;
    if (car) car->activeControl = false;
    GamePlayManager::Instance()->ShowCompass(false); // there is nowhere to go yet
    if (const auto camera = MyCarCamera::Instance()) camera->StartRoutine(camera->StartActiveCamera());
    for (co_await Seconds(1); Count > 0; co_await Seconds(1))
    {
        CounterText->SetText(Count--);
        counted->Play();
    }
    CounterText->SetText(GlobalLocalisation::GetTextOrKey("Race.Go"));
    started->Play();
    co_await Seconds(1);
    Panel->SetActive(false);
    if (car) car->activeControl = true;
    KRVGameConstants::levelStartTime = time::Now();
    GamePlayManager::Instance()->ShowCompass(true);
    GamePlayManager::Instance()->StartLevel();
    if (const auto hud = DrivingHud::Instance()) hud->ShowOnScreenUI(); // at once: the opponent waits for no camera
}

Routine CountDownTimer::Finish()
{
    Panel->SetActive(true);
    beforeStart->SetActive(false);
    CounterText->SetText("");
    End->SetText(finishText.GetValue());
    started->Play();
    co_await Seconds(1.5f);
}
