#include "garage/catalogue/car_spawner.h"

#include "content/asset_bundle_download_manager.h"
#include "core/state/cars.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/model_shape.h"
#include "framework/dialogs/dialog_manager.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "garage/catalogue/packaged_car.h"

SCENE_FIELDS(CarSpawnerMainMenu, spawnpoint, tellsOfStandIn, farther)
SCENE_FIELDS(InstantiateVehicle, spawnpoint)

using namespace KRVGameConstants;

namespace
{
bool IsDownloaded(const std::string& name)
{
    const auto car = CarDynamicData::Find(name);
    return car && car->isAssetBundle;
}
}

void CarSpawner::InstantiateVehiclePrefab(const std::string& name, CarSpawned OnCarSpawned)
{
    if (!IsDownloaded(name))
    {
        if (Object* car = SpawnPackaged(name); car && OnCarSpawned) OnCarSpawned(*car);
        return;
    }
    log::Debug("ASSETBUNDLE-->  GetVehiclePrefabAssetbundle Car {}", name);
    AssetBundleDownloadManager::LoadCarAsset(name, [self = Ref(this), name, OnCarSpawned](Object& prefab) {
        if (!self) return;
        log::Debug("ASSETBUNDLE-->  InstantiateVehicleObject Car {}", prefab.name);
        self->carToDisplay = self->Place(prefab, name);
        if (OnCarSpawned) OnCarSpawned(*self->carToDisplay);
    });
}

Object* CarSpawner::SpawnPackaged(const std::string& name)
{
    if (const Object* prefab = PackagedCar(name)) return &Place(*prefab, name);
    log::Error("there is no car \"{}\" to show", name);
    return nullptr;
}

Object& CarSpawner::Place(const Object& carprefab, const std::string&)
{
    Object& place = spawnpoint ? *spawnpoint : Owner();
    return Instantiate(carprefab, place.Position(), place.Rotation(), &place);
}

void CarSpawnerMainMenu::OnStart()
{
    const std::string own = CarDynamicData::Find(CurrentCar) ? CurrentCar.Get() : DefaultCar;
    if (const Object* prefab = PackagedCar(own))
        Show(*prefab);
    else
        StartRoutine(Await(own));
}

Routine CarSpawnerMainMenu::Await(std::string own)
{
    co_await Until([] { return !AssetBundleDownloadManager::IsStarting(); });
    const CarAtHand car = AtHand(own);
    Show(*PackagedCar(car.id));
    if (car.id == own) co_return;

    const auto hasFailed = std::make_shared<bool>(false);
    AssetBundleDownloadManager::LoadCarAsset(
        own,
        [this, self = Ref(this)](Object& prefab) {
            if (self) Show(prefab), StopRoutines();
        },
        [hasFailed] { *hasFailed = true; });
    constexpr float Patience = 4; // seconds: it may well be here before it is missed
    const double begin = time::RealNow();
    co_await Until([&] { return *hasFailed || time::RealNow() - begin > Patience; });
    co_await Until([] { return DialogManager::Count() == 0; });
    if (tellsOfStandIn && !std::exchange(hasTold, true)) Tell(own, car.notice);
}

void CarSpawnerMainMenu::Tell(const std::string& own, const std::string& notice)
{
    const auto answered = [this, own](DialogInstance& dialog) {
        const auto loaded = [this, self = Ref(this)](Object& prefab) {
            if (self) Show(prefab);
        };
        if (dialog.DialogResultCustom == 1) AssetBundleDownloadManager::LoadCars({own}, loaded);
    };
    DialogManager::Show("", {.TitleKey = "CarAway.Title",
                             .Text = notice,
                             .Sprite = resources::Load<Sprite>("CarsImage/" + own + "_Image"),
                             .DoneCallback = {this, answered},
                             .Buttons = DialogButtonsType::Text,
                             .ButtonText = {LocalisableText::CreateLocalised("GarageWelcome.Later"),
                                            LocalisableText::CreateLocalised("Garage.Download")}});
}

void CarSpawnerMainMenu::Show(const Object& prefab)
{
    if (shown) shown->SetActive(false), shown->Destroy(); // this frame is still drawn
    Object& car = Place(prefab, prefab.name);
    shown = car;
    constexpr float SmallCar = 2; // metres from its middle to its nose
    const Object* body = car.Find("Body");
    const auto* model = body ? body->Get<MeshRenderer>() : nullptr;
    const Vector3 corner = model && model->Shape() ? model->Shape()->bounds.Max() : Vector3(0, 0, SmallCar);
    car.SetPosition(car.Position() - car.Forward() * std::max(corner.z - SmallCar, 0.0f));
    constexpr float Van = 2.2f; // metres
    if (const auto* camera = Camera::Main(); camera && farther > 0 && corner.y > Van)
    {
        Vector3 away = car.Position() - camera->Owner().Position();
        away.y = 0;
        car.SetPosition(car.Position() + glm::normalize(away) * (corner.y - Van) * farther);
    }
}

Object* InstantiateVehicle::InstantiateVehiclePrefab(const std::string& name)
{
    return IsDownloaded(name) ? nullptr : SpawnPackaged(name);
}

Object& InstantiateVehicle::Place(const Object& carprefab, const std::string& name)
{
    constexpr std::string_view NaturalSize[]{"ts_trk_013", "cg_911_001", "ts_bus_010"};
    constexpr float Enlarged = 1.8f;
    Object& car = CarSpawner::Place(carprefab, name);
    car.SetLocalScale(Vector3(1));
    if (!spawnpoint) Owner().SetLocalScale(Vector3(std::ranges::count(NaturalSize, name) ? 1 : Enlarged));
    return car;
}
