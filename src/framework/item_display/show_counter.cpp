#include "framework/item_display/show_counter.h"

#include "engine/core/time.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/items/level_manager.h"

namespace framework
{

SCENE_FIELDS(SetImageFillFromCounter)
SCENE_FIELDS(ShowCounter, Text)
SCENE_FIELDS(SetColorFromCounter, Gradient)
SCENE_FIELDS(SetCounter, UseDefaultAmount, IntAmount, FloatAmount)
SCENE_FIELDS(ChangeCounterOverTime, OnlyWhenLevelRunning, IntAmount, FloatAmount)

namespace
{
// Without the traces of its calculation: 30, not 30.000002.
float Percentage(const Counter& counter) { return std::round(counter.GetAsPercent() * 1000) / 1000; }

Color ColorAt(const std::vector<Color>& gradient, float share)
{
    const float place = share * static_cast<float>(gradient.size() - 1);
    const auto lower = static_cast<size_t>(place);
    const size_t upper = std::min(lower + 1, gradient.size() - 1);
    return Lerp(gradient[lower], gradient[upper], place - static_cast<float>(lower));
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

void SetImageFillFromCounter::RunMethod(bool)
{
    const framework::Counter* counter = CounterReference();
    auto* image = Get<Image>();
    if (counter && image) image->SetFillAmount(counter->GetNormalisedAmount());
}

void SetColorFromCounter::RunMethod(bool)
{
    const framework::Counter* counter = CounterReference();
    if (!counter || Gradient.empty()) return;
    for (Graphic* graphic : Owner().GetAll<Graphic>())
        graphic->color = ColorAt(Gradient, counter->GetNormalisedAmount());
}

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
