/*
 * Runs small trials of the interface, the road and the engine that share no state with one
 * another. Those that follow keys, touches or a picker ask for them in OnFrame; those that take
 * their time are routines.
 */
#include "debug/demos.h"

#include "debug/cheats.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "guidance/dynamic_arrow_manager.h"

SCENE_FIELDS(SliderTest, slider, xpValue, trget, glow)
SCENE_NEEDS(SliderTest, slider)
SCENE_FIELDS(Demo1, cPicker)
SCENE_NEEDS(Demo1, cPicker)
SCENE_FIELDS(ColorChanger, curColor, myColors, myMaterial, colorChanged)
SCENE_NEEDS(ColorChanger, myMaterial)
SCENE_FIELDS(PlayerMove, speed, worldDirection, rotatePlayer, spaceAction, enterAction)
SCENE_FIELDS(DynamicArrowTest, StartPoint, ReachedPopup)
SCENE_NEEDS(DynamicArrowTest, StartPoint)
SCENE_OPERATIONS(DynamicArrowTest, SetEndPoint, ShowReachedPopup)
SCENE_FIELDS(DynamicRange, tst)
SCENE_FIELDS(Invoker)
SCENE_OPERATIONS(Invoker, DownloadComplete)
SCENE_FIELDS(tempCar)
SCENE_FIELDS(PragmaData, name, val)
SCENE_FIELDS(Pragmas, pData)

// ---- The interface

Routine SliderTest::Fill()
{
    // Half of each frame's time is added, so the way from 0 to 1 takes two seconds: from 0 to 0.8
    // the slider stands at 0.4 after one. The progress is held at 1, so the bar can't run past its
    // target.
    for (float progress = 0; progress < 1;)
    {
        co_await NextFrame();
        progress = std::min(progress + time::Delta() / 2, 1.0f);
        slider->SetValue(Lerp(xpValue, trget, progress));
    }
    if (glow) glow->SetActive(false);
}

void Demo1::OnFrame()
{
    const Color& color = cPicker->pickedColor;
    if (auto* image = Get<Image>()) image->color = color;
    if (auto* text = Owner().GetInChildren<Text>())
        text->SetText(fmt::format("R {:.0f}\nG {:.0f}\nB {:.0f}", color.r * 255, color.g * 255, color.b * 255));
}

void ColorChanger::OnFrame()
{
    const size_t fingers = input::Touches().size();
    if (fingers == 0) colorChanged = false;
    if (fingers < 4 || colorChanged || myColors.empty()) return;
    colorChanged = true;
    // The scene may give a number past the end of the list, so it is brought into range before it
    // is used. After the step it is done again: with three colours, 2 goes to 3 and so back to 0.
    curColor %= static_cast<int>(myColors.size());
    myMaterial->color = myColors[curColor++];
    curColor %= static_cast<int>(myColors.size());
}

// ---- The road

void PlayerMove::OnFrame()
{
    if (input::WasKeyPressed("Space")) spaceAction();
    if (input::WasKeyPressed("Return")) enterAction();
    Vector3 ahead = Forward;
    // The height is taken out, so that a camera that looks down doesn't send the walker into the
    // ground.
    if (const Camera* camera = Camera::Main(); camera && !worldDirection)
        ahead = (Owner().Position() - camera->Owner().Position()) * Vector3(1, 0, 1);
    if (glm::length(ahead) < 0.001f) ahead = Forward; // from right above
    const Vector3 way = LookRotation(ahead) * Vector3(input::Axis("Horizontal"), 0, input::Axis("Vertical"));
    // Without input there is no direction to turn to, so the last rotation stays.
    if (glm::length(way) <= 0.001f) return;
    Owner().SetPosition(Owner().Position() + way * speed * time::Delta());
    if (rotatePlayer) Owner().SetRotation(LookRotation(way));
}

void DynamicArrowTest::OnStart() { DynamicArrowManager::Instance().Init(false); }

void DynamicArrowTest::SetEndPoint(Object* point)
{
    // No point: the way that is shown stays as it is.
    if (point) DynamicArrowManager::Lead(*StartPoint, *point, false);
}

Routine DynamicArrowTest::ShowReachedPopup()
{
    if (ReachedPopup) ReachedPopup->SetActive(true);
    co_await Seconds(3);
    DynamicArrowManager::Stop();
    // Asked for again, as the popup may have gone during the three seconds.
    if (ReachedPopup) ReachedPopup->SetActive(false);
}

void DynamicRange::OnFrame()
{
    constexpr float Far = 180, Near = 80; // metres
    // Looked for again in each frame until there is a Traffic beside it.
    if (!tst) tst = Get<Traffic>();
    if (tst && input::WasKeyPressed("W")) tst->horizon = Far;
    if (tst && input::WasKeyPressed("S")) tst->horizon = Near;
}

// ---- The engine

namespace CoreFramework::Tests
{

SCENE_FIELDS(TestBehaviour, UpdateValue, UpdateRand, FixedValue, FixedRand)

void TestBehaviour::CoreInitSetup()
{
    UM_SETTINGS_UPDATE = {128, true, true};
    UM_SETTINGS_FIXEDUPDATE = {32, true, true};
}

void TestBehaviour::CoreAwake()
{
    for (float* rate : {&UpdateRand, &FixedRand}) *rate = random::Shared().Float(5, 10);
}

// Starting again at 4096 keeps the number small enough for a float to notice the short step of a
// frame: 4095.9 and 0.2 more give 0.1.
void TestBehaviour::CoreUpdate() { UpdateValue = std::fmod(UpdateValue + UpdateRand * time::Delta(), 4096.0f); }
void TestBehaviour::CoreFixedUpdate() { FixedValue = std::fmod(FixedValue + FixedRand * time::FixedStep(), 4096.0f); }

}

void Invoker::DownloadComplete() { CheatModeButtonBase::Answer("complete"); }

void Invoker::OnFrame()
{
    // The comma puts both calls under the condition. Cancelling first makes a second key start the
    // ten seconds anew instead of adding another timer.
    for (const char* key : {"1", "2", "3"})
        if (input::WasKeyReleased(key)) CancelCalls(), CallEvery("CheckProgress", 10, 10);
}
