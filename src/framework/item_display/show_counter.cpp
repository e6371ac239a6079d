#include "framework/item_display/show_counter.h"

#include "engine/core/time.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite_renderer.h"
#include "engine/ui/text.h"
#include "framework/items/level_manager.h"

namespace framework
{

SCENE_FIELDS(SetFromCounterNormalisedAmount)
SCENE_FIELDS(SetImageFillFromCounter)
SCENE_FIELDS(ShowCounter, Text)
SCENE_FIELDS(SetColorFromCounter, Gradient, Places)
SCENE_FIELDS(SetCounter, UseDefaultAmount, IntAmount, FloatAmount)
SCENE_FIELDS(ChangeCounterOverTime, OnlyWhenLevelRunning, IntAmount, FloatAmount)

namespace
{
// Without the traces of its calculation: 30, not 30.000002.
float Percentage(const Counter& counter) { return std::round(counter.GetAsPercent() * 1000) / 1000; }

template <class T>
void PaintOnly(const Object& object, Color color)
{
    for (T* shown : object.GetAll<T>()) shown->color = color;
}
}

void ShowCounter::RunMethod(bool)
{
    const framework::Counter* c = CounterReference();
    auto* shown = Get<engine::Text>();
    if (!c || !shown) return;
    const CounterConfiguration& range = c->Configuration;
    const std::string format = Text.GetValue();
    if (c->IsFloat())
        shown->SetText(FormatText(format.empty() ? "{0:N2}" : format,
                                  {c->FloatAmount(), c->FloatAmountBest(), c->FloatAmountSaved(),
                                   c->FloatAmountBestSaved(), range.FloatMinimum, range.FloatMaximum, Percentage(*c)}));
    else
        shown->SetText(FormatText(format.empty() ? "{0}" : format,
                                  {c->IntAmount(), c->IntAmountBest(), c->IntAmountSaved(), c->IntAmountBestSaved(),
                                   range.IntMinimum, range.IntMaximum, Percentage(*c)}));
}

void SetFromCounterNormalisedAmount::RunMethod(bool)
{
    if (const framework::Counter* counter = CounterReference()) AssignAmount(counter->GetNormalisedAmount());
}

void SetImageFillFromCounter::AssignAmount(float normalisedAmount)
{
    if (auto* image = Get<Image>()) image->SetFillAmount(normalisedAmount);
}

void SetColorFromCounter::AssignAmount(float normalisedAmount)
{
    if (!Gradient.empty()) Paint(ColorAt(normalisedAmount));
}

Color SetColorFromCounter::ColorAt(float normalisedAmount) const
{
    const size_t last = Gradient.size() - 1;
    const auto placeOf = [&](size_t i) {
        return i < Places.size() ? Places[i] : static_cast<float>(i) / static_cast<float>(std::max<size_t>(last, 1));
    };
    size_t upper = 0;
    while (upper < last && placeOf(upper) < normalisedAmount) ++upper;
    const size_t lower = upper > 0 ? upper - 1 : 0;
    const float room = placeOf(upper) - placeOf(lower);
    return Lerp(Gradient[lower], Gradient[upper], room > 0 ? Clamp01((normalisedAmount - placeOf(lower)) / room) : 1);
}

void SetColorFromCounter::Paint(Color color)
{
    PaintOnly<Graphic>(Owner(), color);
    PaintOnly<SpriteRenderer>(Owner(), color);
}

#define PAINTS_ONLY(Name, T)                                                                                           \
    class Name : public SetColorFromCounter                                                                            \
    {                                                                                                                  \
        COMPONENT(Name)                                                                                                \
        void Paint(Color color) override { PaintOnly<T>(Owner(), color); }                                             \
    };
PAINTS_ONLY(SetImageColorFromCounter, Image)
PAINTS_ONLY(SetTextColorFromCounter, engine::Text)
PAINTS_ONLY(SetSpriteRendererColorFromCounter, SpriteRenderer)

void SetCounter::RunMethod(bool isStart)
{
    framework::Counter* counter = isStart ? CounterReference() : nullptr;
    if (!counter) return;
    if (UseDefaultAmount)
        counter->Reset();
    else
        counter->Set(counter->OfKind(IntAmount, FloatAmount));
}

void ChangeCounterOverTime::OnFrame()
{
    const LevelManager* levels = LevelManager::Instance();
    if (OnlyWhenLevelRunning && !(levels && levels->IsLevelRunning())) return;
    framework::Counter* counter = CounterReference();
    if (!counter) return;
    if (counter->IsFloat()) return counter->Increase(FloatAmount * time::Delta());
    pending += static_cast<float>(IntAmount) * time::Delta();
    if (std::abs(pending) <= 1) return;
    const int step = pending > 0 ? 1 : -1;
    counter->Increase(step);
    pending -= static_cast<float>(step);
}

}
