#include "content/dynamic_localisation.h"

#include "content/bundles/asset_bundle.h"
#include "core/state/room_settings.h"
#include "engine/core/field_types.h"
#include "engine/net/untrusted_json.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "framework/localisation/global_localisation.h"
#include "services/firebase_helper.h"
#include "services/firebase_remote_config.h"

SCENE_FIELDS(DynamicLocalisation)
SCENE_FIELDS(LocalisationRemoteData)

namespace
{

using Table = std::unique_ptr<LocalisationData>;
using Path = std::filesystem::path;

// None for a name that would lead out of the folder.
std::optional<Path> FileOf(const LocalisationAsset& asset)
{
    const char* ending = asset.type == LocalisationAsset::CSV ? ".csv" : "";
    return asset.name.empty() ? std::nullopt : files::Inside(files::DataFolder() / "Localisation", asset.name + ending);
}

// None where it can't be read.
Table Read(const LocalisationAsset& asset, const Path& file)
try
{
    if (asset.type == LocalisationAsset::CSV) return LocalisationData::LoadCsv(file);
    return LocalisationData::LoadCsv(AssetBundle::Unpack(file, "Localisation/" + asset.name)->FileOf(asset.name));
}
catch (const std::exception&)
{
    return nullptr;
}

std::string VersionKey(const LocalisationAsset& asset) { return "localize_" + asset.name; }

std::vector<LocalisationAsset> ReadAssets(const std::string& text)
try
{
    const auto list = net::ParseUntrustedJson(text).value();
    std::vector<LocalisationAsset> assets;
    for (const auto& each : list.at("assets"))
        if (const int type = each.at("type"); type == LocalisationAsset::BUNDLE || type == LocalisationAsset::CSV)
            assets.push_back(
                {each.at("ver"), static_cast<LocalisationAsset::AssetType>(type), each.at("name"), each.at("url")});
    return assets;
}
catch (const std::exception& error)
{
    KRVCrashLogging::Log(fmt::format("HandledException: the list of localisation assets is broken: {}", error.what()));
    return {};
}

}

void DynamicLocalisation::AddLocalisations(const std::vector<LocalisationAsset>& assets)
{
    StopAllDownloads();
    StartRoutine(Update(assets));
}

void DynamicLocalisation::StopAllDownloads()
{
    StopRoutines();
    if (download) download->Stop();
    download = nullptr;
}

Routine DynamicLocalisation::Update(std::vector<LocalisationAsset> assets)
{
    bool isChanged = false;
    for (const LocalisationAsset& asset : assets)
    {
        const std::optional<Path> file = FileOf(asset);
        const auto known = localisationAssets.find(asset.name);
        if (!file || (known != localisationAssets.end() && known->second.version == asset.ver)) continue;

        Table table;
        std::error_code error;
        if (preferences::GetInt(VersionKey(asset)) == asset.ver && std::filesystem::exists(*file, error))
            table = Read(asset, *file);
        if (!table)
        {
            // Beside the old one, which stays until the new one can be read.
            const Path fresh = file->string() + ".new";
            download = std::make_shared<WebRequestDownload>(asset.url, fresh, DownloadConfig::Own());
            download->Send();
            co_await Until([this] { return download->IsCompleted() || download->IsFailed(); });
            if (download->IsCompleted()) table = Read(asset, fresh);
            if (table) std::filesystem::rename(fresh, *file, error); // the disk holds it: downloads wait for that
            if (!table || error)
            {
                KRVCrashLogging::Log("Handled exception: Localisation asset download failed for " + asset.url);
                std::filesystem::remove(fresh, error);
                continue;
            }
            preferences::SetInt(VersionKey(asset), asset.ver);
            preferences::Save();
        }
        localisationAssets[asset.name] = {asset.ver, std::move(table)};
        isChanged = true;
    }
    if (isChanged) Load();
}

void DynamicLocalisation::Load()
{
    std::vector<const LocalisationData*> tables;
    for (const auto& [name, loaded] : localisationAssets) tables.push_back(loaded.table.get());
    GlobalLocalisation::Reload(nullptr, tables);
    AssetsLoaded();
}

void LocalisationRemoteData::OnStart()
{
    LoadDynamicLocalisation();
    KRVFirebaseRemoteConfig::OnFirebaseRemoteConfigDataFetched.Add(this,
                                                                   &LocalisationRemoteData::LoadDynamicLocalisation);
}

void LocalisationRemoteData::LoadDynamicLocalisation()
{
    const std::string list = SpecialOfferVariables::LocalisationAssetData;
    const auto localisation = DynamicLocalisation::Instance();
    if (!list.empty() && localisation) localisation->AddLocalisations(ReadAssets(list));
}
