#include "debug/car_tests.h"

#include "engine/core/assets.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "vehicle/looks/car_customisation.h"

SCENE_FIELDS(CarUITest3D, _CarNameToSpawn, name)
SCENE_OPERATIONS(CarUITest3D, NextCar, PrevCar)
SCENE_FIELDS(CarCustomisationTester, label)
SCENE_OPERATIONS(CarCustomisationTester, Choose, Next, Reset)
SCENE_OPERATIONS(CarFallTest, Begin)

namespace
{
const Object* TemplateOf(const std::string& car)
{
    return resources::Load<Object>(CarDynamicData::LocalResourcePath + car);
}
}

void CarUITest3D::OnStart()
{
    const std::vector<std::string> ids = CarDynamicData::Ids();
    const auto first = std::ranges::find(ids, _CarNameToSpawn);
    if (first != ids.end()) _CurrentCarIndex = static_cast<int>(first - ids.begin());
    Spawn();
}

void CarUITest3D::Step(int by)
{
    const std::vector<std::string> ids = CarDynamicData::Ids();
    const int count = static_cast<int>(ids.size());
    if (count == 0) return;
    _CurrentCarIndex = ((_CurrentCarIndex + by) % count + count) % count;
    _CarNameToSpawn = ids[_CurrentCarIndex];
    Spawn();
}

void CarUITest3D::Spawn()
{
    for (const auto& child : Owner().Children()) Destroy(child);
    const Object* car = TemplateOf(_CarNameToSpawn);
    if (!car) return log::Warning("no template for {}", _CarNameToSpawn);
    Instantiate(*car, &Owner());
    const auto record = CarDynamicData::Find(_CarNameToSpawn);
    if (name) name->SetText(fmt::format("{} {}", _CurrentCarIndex + 1, record ? record->CarName : _CarNameToSpawn));
}

void CarCustomisationTester::Choose(int which)
{
    kind = which;
    option = -1;
    Next();
}

void CarCustomisationTester::Next()
{
    const CarCustomisation* car = CarCustomisation::Instance().Get();
    if (!car || !car->Options()) return;
    const int count = car->Options()->Count(OptionKinds[kind].kind);
    option = count > 0 ? (option + 1) % count : -1;
    Show();
}

void CarCustomisationTester::Reset()
{
    option = OptionKinds[kind].atFirst;
    Show();
}

void CarCustomisationTester::Show()
{
    const OptionKind& shown = OptionKinds[kind];
    if (const auto car = CarCustomisation::Instance()) car->Show(shown.kind, option);
    if (label) label->SetText(fmt::format("{} {}", shown.word, option));
}

void CarFallTest::Begin() { StartRoutine(Walk()); }

Routine CarFallTest::Walk()
{
    constexpr float High = 0.55f, Rest = 3; // metres, seconds
    for (const std::string& id : CarDynamicData::Ids())
    {
        const Object* prefab = TemplateOf(id);
        if (!prefab)
        {
            log::Warning("{}: there is no such car", id);
            continue;
        }
        Object& car = Instantiate(*prefab);
        car.SetPosition(Owner().Position() + Vector3(0, High, 0));
        co_await Seconds(Rest);
        const bool stands = car.Up().y > 0.95f && std::abs(car.Position().y - Owner().Position().y) < High;
        if (stands)
            Answer(id + " stands");
        else
            log::Warning("{} doesn't stand", id);
        Destroy(&car);
    }
}
