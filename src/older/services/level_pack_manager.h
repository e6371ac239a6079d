// Cars as older versions download them: each that the catalogue marks as a bundle is a pack, a file of its own, beside the bundles
// that it needs. They come one by one, when a scene asks for them; today's game has AssetBundleDownloadManager.
//
//     LevelPackManager::Instance()->DownloadLoadBundleFromCacheInv("ts_con_012"); // brings it onto the disk
//     LevelPackManager::Instance()->LoadBundle("ts_con_012");                     // and from there into the garage or the level
#pragma once

#include "content/bundles/bundle_manifest.h"
#include "engine/ui/sprite.h"
#include "framework/game/singleton.h"
#include "older/services/pack_files.h"

namespace KRVGameConstants
{
inline bool isCacheingFromGarage =
    false; // loaded cars are for the garage alone, not for a level that is about to begin
}

class LevelPackManager : public SingletonPersistant<LevelPackManager>
{
    COMPONENT(LevelPackManager)

public:
    static constexpr const char* CarImagePostFix = "_Image";
    enum PackStatus : int { NOT_DOWNLOADED, IS_DOWNLOADING, IS_DOWNLOADED, IS_LOADED_IN_MEMORY };
    enum PackResult : int { SUCCESS, FAIL_CDN, FAIL_OTHER, ALREADY_DONE };
    using CarLoaded = std::function<void(Object* prefab)>; // none: it can't be had
    using ImageLoaded = std::function<void(Sprite* image)>;

    static inline std::string Level_Pack_URL; // with the last "/"; empty for a game that has no server
    static inline std::string Level_Pack_URL_Local = fmt::format("AssetBundles/{}/", PlatformName); // what ships
    static const std::string& GetCarDataURL_Local(bool /*isLocal*/) { return Level_Pack_URL; }
    bool AssetBundleOnLocalServer = false; // a folder of this device in its place
    std::string LocalServerPath;

    std::vector<std::string> packNames; // the cars; a pack's index is its place here
    void InitializePackNames();

    // ---- What is here. The status is kept with the save.

    int GetPackStatus(int packIndex) const { return StatusOf(packNames.at(static_cast<size_t>(packIndex))); }
    void SetPackStatus(int packIndex, int status) { SetStatus(packNames.at(static_cast<size_t>(packIndex)), status); }
    void DeletePackStatus(int packIndex) { DeletePackStatus(packNames.at(static_cast<size_t>(packIndex))); }
    void DeletePackStatus(const std::string& carName);
    static bool IsBundleDownloadedOnDisk(const std::string& carName);
    static Sprite* GetCarSprite(const std::string& carName); // the one that ships; or none
    float PackProgress(const std::string& carName) const;    // 0..1; -1 where there are no packs
    float DloadProgress(const std::string& carName) const;   // -1 for a car that isn't on its way
    static inline float previousProgress = 0;                // older screens kept it here

    using Transfer = std::shared_ptr<packs::Transfer>;
    std::map<std::string, Transfer> wwwPack, &dload = wwwPack; // the last one of each car
    std::map<std::string, BundlePointer> AB_bundle;            // the packs of cars that are open
    std::map<std::string, Ref<Object>> AB_levelPacks;          // and the cars that were taken from them
    std::optional<BundleManifest> m_AssetBundleManifest;       // what each pack needs and must be
    bool isCarManifestLoaded = false;

    // ---- Getting it. Unknown cars are left out. Where packs come from is the same for all: `isLocal` changes nothing.

    void DownloadLoadBundleFromCacheInv(const std::string& carName, bool isLocal = false);
    // What was downloaded before; a newer one comes in place of one that the catalogue no longer means.
    void LoadBundle(const std::string& carName, bool isLocal = false);
    // Its picture, and its template for whoever wants that too.
    void LoadBundle(const std::string& carName, ImageLoaded LoadedInMemoryCallback,
                    CarLoaded AssetBundleRequestCallback);
    void LoadAsset(const std::string& carName, bool isLocal, CarLoaded callback);
    Routine DownloadAssetToPersistentDataPath(int packIndex, bool isLocal, CarLoaded callback); // both, after a moment
    void temp(int packIndex) const; // tells the garage or the level that the car is here
    void Response(int /*responseCode*/, int /*packIndex*/) const {} // the log has told it already

    // Of a car that was loaded without them.
    Routine LoadDependencyForGarage(std::string carName);
    Routine LoadDependencyForInGame(std::string carName);

    // ---- Giving it up

    void CancelDownload(); // of all
    void CancelDownload(int packIndex);
    void SetStatusofCancelledCars(const std::string& carName); // and deletes what is here of it
    void DisposeDownload(int packIndex);
    Routine DelayDispose(int packIndex);
    void ClearCache(); // all of them count as not downloaded

    // What was taken from them stays.
    void UnloadDependencies(const std::string& carName);
    void UnloadAB_bundle(const std::string& carName);
    void UnloadAllAB_bundle();

private:
    void OnStart() override;
    Routine Initialise();
    Routine LoadManifestToPersistentDataPath(bool isLocal);
    Routine DownloadDependenciesToPersistentDataPath();
    Routine DownloadBundleToPersistentDataPath(std::string car);

    struct LogLines
    {
        const char *request, *success, *error;
    };
    Routine Fetch(LogLines lines, std::string name, std::string file, Transfer transfer) const;
    Routine FetchDependencies(LogLines lines, std::string car, Transfer transfer) const;
    Routine FetchPack(std::string car, Transfer transfer);
    // Whether the bundle had what was asked for. It gets none where there is no bundle.
    using Take = std::function<bool(const AssetBundle*)>;
    Routine Load(std::string car, bool withDependencies, Take take);
    Routine LoadDependencies(std::string car) const;
    std::vector<std::string> Dependencies(const std::string& car) const;

    bool IsPack(const std::string& car) const { return std::ranges::count(packNames, car) > 0; }
    static int StatusOf(const std::string& car);
    static void SetStatus(const std::string& car, int status);
    Transfer Begin(const std::string& car) { return wwwPack[car] = std::make_shared<packs::Transfer>(); }
    void DeletePack(const std::string& car);
    void StopAll();
};
