#include "vehicle/looks/car_customisation.h"

#include "core/open_screens.h"
#include "economy/not_enough.h"
#include "engine/core/field_types.h"
#include "engine/render/model_shape.h"
#include "garage/car_deal.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "services/ad_helper.h"
#include "services/firebase_helper.h"
#include "vehicle/looks/cars.h"

SCENE_FIELDS(CarCustomisation, decals, rims, spoilers, ownRim, neons, SpoilerAnchor, ownSpoilers, spoilerSize, _glow)
SCENE_OPERATIONS(CarCustomisation, ApplyCustomOptions, ResetAll)

namespace
{

const std::string* NameOf(const std::vector<std::string>& names, int option)
{
    return option >= 0 && option < std::ssize(names) ? &names[option] : nullptr;
}

const Object* TemplateOf(const char* folder, const std::vector<std::string>& names, int option)
{
    const std::string* name = NameOf(names, option);
    return name ? resources::Load<Object>(folder + *name) : nullptr;
}

// Rims are made for one size of wheel and look to the right. The car's own tells how wide and high this wheel is.
void FitRim(Object& rim, const Object& own)
{
    const auto *sold = rim.Get<MeshRenderer>(), *original = own.Get<MeshRenderer>();
    if (!sold || !sold->Shape() || !original || !original->Shape()) return;
    const Bounds &from = sold->Shape()->bounds, &to = original->Shape()->bounds;
    const bool isLeft = rim.Parent()->Parent()->LocalPosition().x < 0;
    const float inside = isLeft ? -to.Max().x : to.Min().x;
    const float height = to.extents.y / from.extents.y;
    rim.SetLocalScale({inside / from.Min().x, height, height});
    if (isLeft) rim.SetLocalAngles({0, 180, 0});
}

}

void CarCustomisation::OnCreate()
{
    Newest::OnCreate();
    Bind();
    if (!rims.empty()) std::ranges::replace(rims, ownRim, rims.back());
    for (const Ref<Object>& own : ownSpoilers)
    {
        if (!own || !own->IsSwitchedOn()) continue; // it isn't active yet: the car is only being made
        shownSpoilers.push_back(own);
        if (const auto* renderer = own->Get<MeshRenderer>(); renderer && !spoilers.empty())
            std::ranges::replace(spoilers, std::string(renderer->part), spoilers.back());
    }
}

void CarCustomisation::Bind()
{
    const auto* car = Get<Cars>();
    const auto record = car ? CarDynamicData::Find(car->carName) : nullptr;
    if (record) options.emplace(record);
}

void CarCustomisation::OnStart()
{
    if (!options) Bind(); // a car of the first scene comes together with the catalogue
    othersColor ? Show(CustomiseOptions::COLORS, *othersColor) : ApplyCustomOptions();
}

void CarCustomisation::ApplyCustomOptions()
{
    if (!options) return;
    for (const OptionKind& each : OptionKinds)
        if (const int chosen = options->Chosen(each.kind); options->Car().Offers(each.kind)) Show(each.kind, chosen);
    options->Publish();
}

void CarCustomisation::Show(CustomiseOptions kind, int option)
{
    switch (kind)
    {
    case CustomiseOptions::COLORS:
        color = option;
        if (option >= 0) decal = -1;
        return Paint();
    case CustomiseOptions::DECALS: decal = option; return Paint();
    case CustomiseOptions::RIMS: return SetRims(option);
    case CustomiseOptions::SPOILERS: return SetSpoiler(option);
    case CustomiseOptions::NEONS: return SetNeonLights(option);
    }
}

// ---- The look

void CarCustomisation::Paint()
{
    auto* model = Get<CarModel>();
    if (!model) return;
    const std::string* name = NameOf(decals, decal);
    const Texture* picture = name ? resources::Load<Texture>("Pictures/Decals/" + *name) : nullptr;
    const int below = color < 0 && options ? options->Painted() : color;
    const bool isOwn = below <= 0;
    PaintSpoilers(model->Repaint(isOwn ? model->paint : Swatch(CustomiseOptions::COLORS, below), picture), isOwn);
}

void CarCustomisation::PaintSpoilers(const Ref<Material>& paint, bool isOwn)
{
    if (!SpoilerAnchor) return;
    for (auto* renderer : SpoilerAnchor->GetAllInChildren<MeshRenderer>(true))
    {
        renderer->materials = {};
        const bool keepsItsColour = isOwn && &renderer->Owner() != _currentSpoiler;
        if (keepsItsColour) renderer->ApplyColors();
        for (int i = 0; !keepsItsColour && i < renderer->MaterialCount(); ++i)
            if (renderer->SharedMaterial(i)->name == "Paint") renderer->SetMaterial(i, paint);
    }
}

void CarCustomisation::SetRims(int option)
{
    const Object* rim = TemplateOf("Cars/Rims/", rims, option);
    const ConnectWheel& wheels = Get<VehicleControl>()->carWheels.wheels;
    for (const Ref<Object>& wheel : {wheels.frontRight, wheels.frontLeft, wheels.backRight, wheels.backLeft})
    {
        Object* place = wheel ? wheel->Find("Rim") : nullptr;
        if (!place) continue;
        Object* own = place->Find("Own");
        for (Object* old : place->Children())
        {
            old->SetActive(old == own && !rim);
            if (old != own) old->Destroy();
        }
        if (rim) FitRim(Instantiate(*rim, place), *own);
    }
}

void CarCustomisation::SetSpoiler(int option)
{
    const Object* spoiler = TemplateOf("Cars/Spoilers/", spoilers, option);
    if (_currentSpoiler)
    {
        _currentSpoiler->SetActive(false);
        _currentSpoiler->Destroy();
        _currentSpoiler = nullptr;
    }
    for (const Ref<Object>& own : shownSpoilers) own->SetActive(!spoiler);
    if (!spoiler || !SpoilerAnchor) return;
    _currentSpoiler = Instantiate(*spoiler, SpoilerAnchor.Get());
    _currentSpoiler->SetLocalScale(spoilerSize);
    Paint();
}

void CarCustomisation::SetNeonLights(int option)
{
    if (!_glow) return;
    const bool isOn = option >= 0 && option < std::ssize(neons);
    _glow->Owner().SetActive(isOn);
    if (isOn) _glow->color = neons[option];
}

// ---- The choice

void CarCustomisation::OptionClicked(CustomiseOptions kind, int option)
{
    if (option < 0 || !options) return;
    tapped(*options, kind, option);
    Show(kind, option);
    if (!options->IsUnlocked(kind, option)) return;
    options->Choose(kind, option);
    Selected(kind);
}

void CarCustomisation::Selected(CustomiseOptions kind)
{
    ApplyCustomOptions();
    OptionSelected(kind);
}

void CarCustomisation::SpendToSetOption(CustomiseOptions kind, int option, PriceOptions currency)
{
    const DynamicCarProperties& car = options->Car();
    const Amount price{currency, PriceIn(currency, car.PriceOf(kind, option))};
    const auto buy = [this, kind, option, price] {
        if (options->Buy(kind, option, price.currency))
            Selected(kind);
        else
            ShowNotEnoughCurrencyPopUp(price, options->Wish(kind, option));
    };
    if (CarDeal(car).isOwn) return buy();
    AskToBuy(car, price, this, buy, "Looks.BuyAhead");
}

void CarCustomisation::WatchVideoToSetOption(CustomiseOptions kind, int option)
{
    wantsVideo(kind);
    const OptionKind& row = KindOf(kind);
    const char* placement = OpenScreens::Has(GameScreen::Garage) ? row.video : row.videoAtLevelEnd;
    const auto watched = [this, kind, option] {
        const bool isHis = options->CountVideo(kind, option);
        VideoCountUpdated();
        if (isHis) Selected(kind);
    };
    KRVAdHelper::AskForRewardedVideo(this, {.placement = placement, .rewarded = watched});
}

void CarCustomisation::ResetOptions(CustomiseOptions kind)
{
    options->Reset(kind);
    Selected(kind);
}

void CarCustomisation::ResetAll()
{
    const preferences::Together all;
    for (const OptionKind& each : OptionKinds) options->Reset(each.kind);
    ApplyCustomOptions();
}

// ---- What the screens show of it

std::string CarCustomisation::Picture(CustomiseOptions kind, int option) const
{
    const std::string* name = kind == CustomiseOptions::DECALS     ? NameOf(decals, option)
                              : kind == CustomiseOptions::RIMS     ? NameOf(rims, option)
                              : kind == CustomiseOptions::SPOILERS ? NameOf(spoilers, option)
                                                                   : nullptr;
    return name ? *name : "";
}

Color CarCustomisation::Swatch(CustomiseOptions kind, int option) const
{
    if (kind == CustomiseOptions::NEONS && option >= 0 && option < std::ssize(neons)) return neons[option];
    if (kind != CustomiseOptions::COLORS || !options) return {};
    const auto& prices = options->Car().ColorPricing;
    return option >= 0 && option < std::ssize(prices) ? prices[option].color : Color{};
}

void CarCustomisation::CarSelectAnalyticsEvent(AnalyticsEvent& event) const
{
    if (!options) return;
    const bool isDecorated = options->Chosen(CustomiseOptions::DECALS) >= 0;
    for (const OptionKind& each : OptionKinds)
    {
        if (each.kind == (isDecorated ? CustomiseOptions::COLORS : CustomiseOptions::DECALS)) continue;
        if (each.kind != CustomiseOptions::COLORS && !options->Car().Offers(each.kind)) continue;
        const std::string name = each.kind == CustomiseOptions::COLORS ? "color" : each.Name();
        event.With("items", name).With(name, options->Chosen(each.kind) + 1);
    }
}
