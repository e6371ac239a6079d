#include "older/services/level_pack_manager.h"

#include "content/bundles/asset_handler.h"
#include "core/state/cars.h"
#include "core/state/remote_values.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "older/services/asset_bundle_ref_manager.h"
#include "platform/settings.h"
#include "play/level/game_play_manager.h"
#include "services/firebase_helper.h"

SCENE_FIELDS(LevelPackManager, packNames, isCarManifestLoaded, AssetBundleOnLocalServer, LocalServerPath)
SCENE_OPERATIONS(LevelPackManager, DownloadLoadBundleFromCacheInv, LoadBundle, LoadDependencyForGarage,
                 LoadDependencyForInGame, temp, CancelDownload, SetStatusofCancelledCars, DelayDispose, ClearCache,
                 UnloadDependencies, UnloadAB_bundle, UnloadAllAB_bundle)

namespace
{

constexpr int PackVersion = 1;
constexpr const char* CommonBundle = "car_common"; // of cars that name no other

Stored<int> PackStatusOf(const std::string& car) { return {car + "_status", LevelPackManager::NOT_DOWNLOADED}; }
// As the catalogue had it when the pack came: a changed car has another one.
Stored<std::string> PackAssetOf(const std::string& car) { return {car + "_assetName", ""}; }

std::string CurrentAssetOf(const std::string& car)
{
    const auto record = CarDynamicData::Find(car);
    return record ? record->CarAssetName : "";
}

bool CanReachPacks() { return net::IsOnline() && !LevelPackManager::Level_Pack_URL.empty(); }

// Today's game finds the car by its id, now that its bundle is open.
void GiveToGarage() { AssetHandler::Instance().OnBundleLoaded(); }
void GiveToLevel(const std::string& car)
{
    if (const auto level = GamePlayManager::Instance()) level->InstantiateAssetBundleCar(car);
}
void Deliver(const std::string& car)
{
    GiveToGarage();
    if (!KRVGameConstants::isCacheingFromGarage) GiveToLevel(car);
}

}

// ---- Start

void LevelPackManager::OnStart()
{
    if (AssetBundleOnLocalServer)
        Level_Pack_URL = "file://" + LocalServerPath + "/";
    else if (Level_Pack_URL.empty() && !platform::Settings().content.empty())
        Level_Pack_URL = KRVGameConstants::ContentAddress("/content/yvb/Android/v2_6/test2/Android/");
    CarDynamicData::populated.Add(this, &LevelPackManager::InitializePackNames);
    InitializePackNames();
    StartRoutine(Initialise());
}

void LevelPackManager::InitializePackNames()
{
    packNames.clear();
    if (const auto cars = CarDynamicData::Instance())
        for (const auto& car : cars->SortedDynamicCars)
            if (car->isAssetBundle) packNames.push_back(car->CarName);
}

Routine LevelPackManager::Initialise()
{
    co_await LoadManifestToPersistentDataPath(AssetBundleOnLocalServer);
    if (CanReachPacks()) co_await DownloadDependenciesToPersistentDataPath();
}

// It says what each pack must be: so a new one is fetched wherever that is possible, or changed packs would be refused.
Routine LevelPackManager::LoadManifestToPersistentDataPath(bool isLocal)
{
    co_await Seconds(1);
    const std::string file = packs::FileOf(std::string(PlatformName) + ".bytes");
    if (isLocal || CanReachPacks())
        co_await Fetch({"LevelPack Request: ", "LevelPack Success: ", "LevelPack Error: "}, PlatformName, file,
                       std::make_shared<packs::Transfer>());
    if (!packs::IsHere(file)) co_return;
    co_await AssetBundleRefManager::OpenInBackground(file, PackVersion);
    if (const BundlePointer bundle = AssetBundleRefManager::OpenBundle(file, PackVersion))
        m_AssetBundleManifest = ReadManifest(*bundle);
    else
        packs::Delete(file);
    isCarManifestLoaded = m_AssetBundleManifest.has_value();
    AssetBundleRefManager::Unload(file, PackVersion, false);
}

Routine LevelPackManager::DownloadDependenciesToPersistentDataPath()
{
    if (packNames.empty() || !isCarManifestLoaded) co_return;
    co_await FetchDependencies({"dependencies request: ", "dependencies success: ", "dependencies error: "},
                               packNames.front(), std::make_shared<packs::Transfer>());
}

// ---- Files

Routine LevelPackManager::Fetch(LogLines lines, std::string name, std::string file, Transfer transfer) const
{
    const std::string address = Level_Pack_URL + name;
    KRVCrashLogging::Log(lines.request + address);
    ExpectedFile expected;
    if (m_AssetBundleManifest && m_AssetBundleManifest->contains(name)) expected = m_AssetBundleManifest->at(name).file;
    co_await packs::Fetch(address, file, expected, transfer);
    KRVCrashLogging::Log(transfer->error.empty() ? lines.success + address
                                                 : lines.error + address + "_" + transfer->error);
}

std::vector<std::string> LevelPackManager::Dependencies(const std::string& car) const
{
    if (!m_AssetBundleManifest) return {CommonBundle};
    const auto listed = m_AssetBundleManifest->find(text::ToLower(car));
    if (listed != m_AssetBundleManifest->end() && !listed->second.needs.empty()) return listed->second.needs;
    if (m_AssetBundleManifest->contains(CommonBundle)) return {CommonBundle};
    return {};
}

// Ends with the first that can't be had.
Routine LevelPackManager::FetchDependencies(LogLines lines, std::string car, Transfer transfer) const
{
    const std::vector<std::string> names = Dependencies(car);
    for (const std::string& name : names)
    {
        const std::string file = packs::FileOf(name);
        if (name.empty() || packs::IsHere(file)) continue;
        co_await Fetch(lines, name, file, transfer);
        if (!transfer->error.empty()) co_return;
    }
}

Routine LevelPackManager::FetchPack(std::string car, Transfer transfer)
{
    SetStatus(car, IS_DOWNLOADING);
    co_await Fetch({"Pack Request: ", "Pack Success: ", "Pack Error: "}, text::ToLower(car), packs::FileOf(car),
                   transfer);
    const bool isHere = transfer->error.empty();
    if (isHere) PackAssetOf(car) = CurrentAssetOf(car);
    SetStatus(car, isHere ? IS_DOWNLOADED : NOT_DOWNLOADED);
}

Routine LevelPackManager::DownloadBundleToPersistentDataPath(std::string car)
{
    const Transfer transfer = Begin(car);
    co_await FetchDependencies({"dependencies request: ", "dependencies success: ", "dependencies error: "}, car,
                               transfer);
    if (transfer->error.empty() && StatusOf(car) <= IS_DOWNLOADING) co_await FetchPack(car, transfer);
}

Routine LevelPackManager::LoadDependencies(std::string car) const
{
    const std::vector<std::string> names = Dependencies(car);
    for (const std::string& name : names)
        co_await AssetBundleRefManager::OpenInBackground(packs::FileOf(name), PackVersion);
}

Routine LevelPackManager::Load(std::string car, bool withDependencies, Take take)
{
    const Transfer transfer = Begin(car);
    const std::string file = packs::FileOf(car);
    if (withDependencies)
        co_await FetchDependencies({"Dependencies Request: ", "Dependencies Success: ", "Dependencies Error: "}, car,
                                   transfer);
    bool isHere = transfer->error.empty() && StatusOf(car) >= IS_DOWNLOADED;
    if (isHere && PackAssetOf(car) != CurrentAssetOf(car)) DeletePack(car);
    if (isHere && !packs::IsHere(file))
    {
        co_await FetchPack(car, transfer);
        isHere = transfer->error.empty();
    }
    if (!isHere)
    {
        take(nullptr);
        co_return;
    }
    co_await LoadDependencies(car);
    co_await AssetBundleRefManager::OpenInBackground(file, PackVersion);
    const BundlePointer bundle = AssetBundleRefManager::OpenBundle(file, PackVersion);
    if (bundle && take(bundle.get()))
    {
        AB_bundle[car] = bundle;
        AB_levelPacks[car] = bundle->LoadAsset<Object>(car);
        SetStatus(car, IS_LOADED_IN_MEMORY);
        co_return;
    }
    DeletePack(car); // damaged, or another car's
    SetStatus(car, NOT_DOWNLOADED);
    take(nullptr);
}

void LevelPackManager::DeletePack(const std::string& car)
{
    AB_bundle.erase(car);
    AB_levelPacks.erase(car);
    AssetBundleRefManager::Unload(packs::FileOf(car), PackVersion, true);
    packs::Delete(packs::FileOf(car));
}

// ---- Status

int LevelPackManager::StatusOf(const std::string& car) { return PackStatusOf(car); }

void LevelPackManager::SetStatus(const std::string& car, int status)
{
    const preferences::Together change;
    auto stored = PackStatusOf(car);
    if (status == IS_LOADED_IN_MEMORY && stored != IS_LOADED_IN_MEMORY)
        KRVGameConstants::DownloadedCarCount = KRVGameConstants::DownloadedCarCount + 1;
    stored = status;
}

void LevelPackManager::DeletePackStatus(const std::string& carName) { PackStatusOf(carName).Reset(); }

bool LevelPackManager::IsBundleDownloadedOnDisk(const std::string& carName)
{
    return packs::IsHere(packs::FileOf(carName));
}

Sprite* LevelPackManager::GetCarSprite(const std::string& carName)
{
    return resources::Load<Sprite>("CarsImage/" + carName + CarImagePostFix);
}

float LevelPackManager::PackProgress(const std::string& carName) const
{
    if (packNames.empty()) return -1;
    const auto found = wwwPack.find(carName);
    return found == wwwPack.end() ? 0 : found->second->Progress();
}

float LevelPackManager::DloadProgress(const std::string& carName) const
{
    return StatusOf(carName) == NOT_DOWNLOADED || !wwwPack.contains(carName) ? -1 : PackProgress(carName);
}

// ---- For scenes

void LevelPackManager::DownloadLoadBundleFromCacheInv(const std::string& carName, bool)
{
    if (IsPack(carName)) StartRoutine(DownloadBundleToPersistentDataPath(carName));
}

void LevelPackManager::LoadAsset(const std::string& carName, bool, CarLoaded callback)
{
    const auto take = [carName, callback](const AssetBundle* bundle) {
        auto* prefab = bundle ? bundle->LoadAsset<Object>(carName) : nullptr;
        if (bundle && !prefab) return false;
        if (callback) callback(prefab);
        return true;
    };
    if (IsPack(carName)) StartRoutine(Load(carName, true, take));
}

void LevelPackManager::LoadBundle(const std::string& carName, bool isLocal)
{
    AssetBundleRefManager::UnloadByName(carName);
    LoadAsset(carName, isLocal, [carName](Object* prefab) {
        if (prefab) Deliver(carName);
    });
}

void LevelPackManager::temp(int packIndex) const { Deliver(packNames.at(static_cast<size_t>(packIndex))); }

void LevelPackManager::LoadBundle(const std::string& carName, ImageLoaded LoadedInMemoryCallback,
                                  CarLoaded AssetBundleRequestCallback)
{
    if (!LoadedInMemoryCallback) return LoadAsset(carName, false, AssetBundleRequestCallback);
    const auto take = [=](const AssetBundle* bundle) {
        Sprite* image = bundle ? bundle->LoadAsset<Sprite>(carName + CarImagePostFix) : nullptr;
        LoadedInMemoryCallback(bundle && !image ? GetCarSprite(carName) : image); // most packs hold none
        if (AssetBundleRequestCallback)
            AssetBundleRequestCallback(bundle ? bundle->LoadAsset<Object>(carName) : nullptr);
        return true;
    };
    if (IsPack(carName)) StartRoutine(Load(carName, true, take));
}

Routine LevelPackManager::DownloadAssetToPersistentDataPath(int packIndex, bool isLocal, CarLoaded callback)
{
    const std::string car = packNames.at(static_cast<size_t>(packIndex));
    co_await Seconds(3);
    if (StatusOf(car) <= IS_DOWNLOADING) co_await DownloadBundleToPersistentDataPath(car);
    LoadAsset(car, isLocal, callback);
}

Routine LevelPackManager::LoadDependencyForGarage(std::string carName)
{
    co_await LoadDependencies(carName);
    GiveToGarage();
}

Routine LevelPackManager::LoadDependencyForInGame(std::string carName)
{
    co_await LoadDependencies(carName);
    GiveToLevel(carName);
}

// ---- Giving it up

void LevelPackManager::StopAll()
{
    packs::ClearCache();
    StopRoutines();
    for (const auto& [car, transfer] : wwwPack)
    {
        transfer->Abort();
        if (StatusOf(car) == IS_DOWNLOADING) SetStatus(car, NOT_DOWNLOADED);
    }
}

void LevelPackManager::CancelDownload() { StopAll(); }

void LevelPackManager::CancelDownload(int packIndex)
{
    SetPackStatus(packIndex, NOT_DOWNLOADED);
    StopAll();
    DisposeDownload(packIndex);
}

void LevelPackManager::SetStatusofCancelledCars(const std::string& carName)
{
    packs::ClearCache();
    if (!IsPack(carName)) return;
    SetStatus(carName, NOT_DOWNLOADED);
    DeletePack(carName);
}

void LevelPackManager::DisposeDownload(int packIndex)
{
    packs::ClearCache();
    wwwPack.erase(packNames.at(static_cast<size_t>(packIndex)));
}

Routine LevelPackManager::DelayDispose(int packIndex)
{
    co_await Seconds(2);
    DisposeDownload(packIndex);
}

void LevelPackManager::ClearCache()
{
    packs::ClearCache();
    std::ranges::for_each(packNames, [this](const std::string& car) { DeletePackStatus(car); });
}

void LevelPackManager::UnloadDependencies(const std::string& carName)
{
    packs::ClearCache();
    if (!AssetBundleRefManager::hasAssetBundle(packs::FileOf(carName), PackVersion)) return;
    for (const std::string& name : Dependencies(carName))
        AssetBundleRefManager::Unload(packs::FileOf(name), PackVersion, true);
}

void LevelPackManager::UnloadAB_bundle(const std::string& carName)
{
    packs::ClearCache();
    AssetBundleRefManager::Unload(packs::FileOf(carName), PackVersion, true);
    UnloadAllAB_bundle();
}

void LevelPackManager::UnloadAllAB_bundle()
{
    for (const auto& [car, bundle] : std::exchange(AB_bundle, {}))
        AssetBundleRefManager::Unload(packs::FileOf(car), PackVersion, true);
    AB_levelPacks.clear();
}
