// Texts that have come after the game: tables over its own, kept on the device in the version that the studio has named.
#pragma once

#include "content/transfer/download_request.h"
#include "framework/game/singleton.h"
#include "framework/localisation/localisation_data.h"

struct LocalisationAsset
{
    enum AssetType : int { BUNDLE, CSV }; // a bundle holds the table as a CSV file of its own name
    int ver = 0;
    AssetType type = CSV;
    std::string name, url;
};

class DynamicLocalisation : public SingletonPersistant<DynamicLocalisation>
{
    COMPONENT(DynamicLocalisation)

public:
    Event<> AssetsLoaded; // the game speaks with them from now on

    // Fetches those that are missing or old, one after the other, and then takes all of them together. In place of a list that is
    // still being fetched.
    void AddLocalisations(const std::vector<LocalisationAsset>& assets);
    void StopAllDownloads();
    bool IsAssetLoaded(const std::string& name) const { return localisationAssets.contains(name); }

private:
    struct Loaded
    {
        int version;
        std::unique_ptr<LocalisationData> table;
    };
    Routine Update(std::vector<LocalisationAsset> assets);
    void Load();

    std::map<std::string, Loaded> localisationAssets; // by their names
    std::shared_ptr<WebRequestDownload> download;
};

// Hands on what the values from outside name: first those of the last run, then fresh ones.
class LocalisationRemoteData : public SingletonPersistant<LocalisationRemoteData>
{
    COMPONENT(LocalisationRemoteData)

public:
    void LoadDynamicLocalisation();

private:
    void OnStart() override;
};
