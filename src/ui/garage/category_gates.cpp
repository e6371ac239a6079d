#include "ui/garage/category_gates.h"

#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "ui/garage/base_garage.h"

SCENE_FIELDS(CategoryGates, gates)

void CategoryGates::OnFrame()
{
    const auto garage = BaseGarage::Instance();
    if (!garage) return;
    const float wanted = -gates.at(static_cast<size_t>(garage->Category()));
    if (turned == wanted) return;
    turned = Lerp(turned.value_or(wanted), wanted, 1 - std::exp(-4 * time::Delta()));
    if (std::abs(*turned - wanted) < 0.01f) turned = wanted;
    Owner().SetLocalAngles({0, *turned, 0});
}
