#include "ui/rewards/purse.h"

#include "engine/animation/ease.h"
#include "engine/core/field_types.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/ui/box.h"

SCENE_FIELDS(Purse, coins, blueprints, keys, flying, arrived)
SCENE_NEEDS(Purse, coins, blueprints, keys, flying)
SCENE_OPERATIONS(Purse, Update)

Ref<RollingNumber> Purse::AmountOf(PriceOptions currency) const
{
    return currency == PriceOptions::COINS ? coins : currency == PriceOptions::KEYS ? keys : blueprints;
}

void Purse::Update()
{
    for (PriceOptions currency : {PriceOptions::COINS, PriceOptions::BLUEPRINTS, PriceOptions::KEYS})
        AmountOf(currency)->Jump(CurrencyOf(currency)->Balance());
}

void Purse::Await(const Amount& prize)
{
    AmountOf(prize.currency)->Jump(CurrencyOf(prize.currency)->Balance() - prize.count);
}

void Purse::Collect(PriceOptions currency, const Object& from)
{
    StartRoutine(Fly(*CurrencyOf(currency), from.Get<Box>()->ToScreen({0, 0})));
}

void Purse::OnDisable()
{
    for (const Ref<Object>& icon : icons)
        if (icon) Destroy(icon);
    icons.clear();
    for (Purse* below : FindComponents<Purse>()) // which has missed what came into this one
        if (below != this && below->Owner().IsActive()) below->Update();
}

Routine Purse::Fly(const Currency& currency, Vector2 from)
{
    constexpr int Icons = 9;
    constexpr float Pause = 0.06f; // seconds between two
    const Ref<RollingNumber> amount = AmountOf(currency.option);
    const Vector2 to = amount->Get<Box>()->ToScreen({0, 0});
    flying->sprite = resources::Load<Sprite>(std::string(currency.icon));
    RoutineHandle first;
    for (int i = 0; i < Icons; ++i)
    {
        Object& icon = Instantiate(flying->Owner(), &Owner());
        icons.emplace_back(icon);
        const RoutineHandle flight = StartRoutine(FlyOne(icon, from, to));
        if (i == 0) first = flight;
        co_await RealSeconds(Pause);
    }
    co_await first;
    arrived();
    amount->RollTo(currency.Balance());
}

// In a bend, and smaller as it comes near.
Routine Purse::FlyOne(Object& icon, Vector2 from, Vector2 to)
{
    constexpr float Duration = 0.6f; // seconds
    const Vector2 bend = random::Float(-0.7f, 0.7f) * Vector2(from.y - to.y, to.x - from.x);
    Box& box = *icon.Get<Box>();
    icon.SetActive(true);
    for (float time = 0; time < Duration; time += time::RealDelta())
    {
        const float way = Eased(Ease::In, time / Duration);
        box.MoveBy(box.FromScreen(glm::mix(from, to, way) + bend * way * (1 - way)) * icon.LocalScale().x);
        icon.SetLocalScale(Vector3(1 - way * 0.5f));
        co_await NextFrame();
    }
    Destroy(&icon);
}
