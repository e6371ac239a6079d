#include "debug/readouts.h"

#include "core/state/cars.h"
#include "debug/cheats.h"
#include "engine/app/app.h"
#include "engine/app/screen.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/offers/car_upsell_manager.h"
#include "garage/offers/car_upsell_system.h"
#include "play/results/car_upsell_popup.h"
#include "vehicle/drive/level_controller.h"
#include "vehicle/driving/vehicle_control.h"

SCENE_FIELDS(ShowCarStats, Gear, RPM)
SCENE_NEEDS(ShowCarStats, Gear, RPM)
SCENE_FIELDS(DynamicResolution, screenText, maxResolutionWidthScale, maxResolutionHeightScale, minResolutionWidthScale,
             minResolutionHeightScale, scaleWidthIncrement, scaleHeightIncrement)
SCENE_NEEDS(DynamicResolution, screenText)
SCENE_OPERATIONS(DynamicResolution, Fire1, Fire2)
SCENE_FIELDS(Caltime, maxTimeInSeconds, timeRemaining, currentDamage, besttime)
SCENE_FIELDS(BrakeBoostCustomise, value, slider)
SCENE_NEEDS(BrakeBoostCustomise, value)
SCENE_OPERATIONS(BrakeBoostCustomise, SetBrakeBoostPercentage)
SCENE_FIELDS(InterimTester, testinfo)
SCENE_NEEDS(InterimTester, testinfo)
SCENE_OPERATIONS(InterimTester, SimulateInterim)
SCENE_FIELDS(TempUITest, coinBalance, coinText, levelText)
SCENE_NEEDS(TempUITest, coinText, levelText)
SCENE_OPERATIONS(TempUITest, AddCoins, ReduceCoins, levelCountIncrease)
SCENE_FIELDS(TempTest)
SCENE_FIELDS(minimap)

void ShowCarStats::OnFrame()
{
    const auto level = LevelController::Instance();
    if (!level || !level->myCar) return;
    Gear->SetText(fmt::format("Gear : {}", level->myCar->currentGear));
    RPM->SetText(fmt::format("RPM : {:.0f}", level->myCar->motorRPM));
}

// ---- The picture

void DynamicResolution::OnStart() { screenText->SetText(Resolution()); }

void DynamicResolution::OnDestroy() { render::SetSharpness(1); }

void DynamicResolution::Step(float way)
{
    m_widthScale = Clamp(m_widthScale + way * scaleWidthIncrement, minResolutionWidthScale, maxResolutionWidthScale);
    m_heightScale =
        Clamp(m_heightScale + way * scaleHeightIncrement, minResolutionHeightScale, maxResolutionHeightScale);
    render::SetSharpness(std::min(m_widthScale, m_heightScale)); // the world is as sharp upwards as sideways
}

std::string DynamicResolution::Resolution() const
{
    return fmt::format("Scale: {:.3f}x{:.3f}\nResolution: {}x{}\n", m_widthScale, m_heightScale,
                       std::ceil(m_widthScale * screen::Width()), std::ceil(m_heightScale * screen::Height()));
}

void DynamicResolution::OnFrame()
{
    if (input::WasKeyPressed("Left Ctrl")) Fire1();
    if (input::WasKeyPressed("Left Alt")) Fire2();
    std::shift_right(frameTimings.begin(), frameTimings.end(), 1);
    frameTimings.front() = time::RealDelta() * 1000;
    if (++m_frameCount < std::ssize(frameTimings)) return;
    screenText->SetText(fmt::format("{}ScaleFactor: {:.3f}x{:.3f}\nFrame: {:.3f}", Resolution(), m_widthScale,
                                    m_heightScale, frameTimings.front()));
}

// ---- Numbers

void Caltime::OnStart()
{
    timeRemaining = maxTimeInSeconds - besttime;
    const float share = maxTimeInSeconds > 0 ? besttime / maxTimeInSeconds : 0;
    CheatModeButtonBase::Answer(
        fmt::format("ideal time:{}", (1 - std::sqrt(share)) / ((3 - currentDamage) * 0.35f + 1)));
}

void BrakeBoostCustomise::OnCreate()
{
    const auto cars = CarDynamicData::Instance();
    if (slider && cars) slider->SetSilently(cars->brakeboost * 10);
    Show();
}

void BrakeBoostCustomise::SetBrakeBoostPercentage(float percent)
{
    if (const auto cars = CarDynamicData::Instance()) cars->brakeboost = percent / 10;
    Show();
}

void BrakeBoostCustomise::Show() const
{
    if (const auto cars = CarDynamicData::Instance()) value->SetText(fmt::format("{:.1f}", cars->brakeboost));
}

// ---- Cars on offer

Routine InterimTester::Show()
{
    co_await Seconds(1);
    testinfo->SetText(
        fmt::format("{}_{}", CarUpsellSystem::CarUpsellOrderCounter.Get(), KRVGameConstants::customisedCar.CarName));
}

void InterimTester::SimulateInterim() { scenes::Load(scenes::Active()->name); }

void TempUITest::Change(int by)
{
    coinBalance += by;
    coinText->SetText(coinBalance);
}

void TempUITest::levelCountIncrease()
{
    CarUpsellManager::CountWin();
    levelText->SetText(CarUpsellManager::LevelCurrentCount());
    CarUpsellPopupUIHandler::ShowIfPossible(this, {}, coinBalance);
}

void TempTest::OnStart()
{
    const bool isOffered = CarUpsellManager::CarSelect({});
    CheatModeButtonBase::Answer(std::string("car select decisionTree : ") + (isOffered ? "True" : "False"));
}

void minimap::OnStart()
{
    if (!app::IsDevelopmentEditor()) return;
    dot = CreateObject("Corner", &Owner()).Add<LineRenderer>();
    dot->width = 0.02f;
    dot->colors = {Color(1, 1, 0, 1)};
}

void minimap::OnLateFrame()
{
    const auto* camera = Get<Camera>();
    if (!dot || !camera) return;
    const Rect view = camera->PixelView();
    const Vector3 corner =
        camera->ScreenToWorld({view.x + view.width, view.y + view.height, camera->nearDistance * 1.01f});
    dot->points = {corner - Owner().Right() * 0.01f, corner + Owner().Right() * 0.01f};
}
