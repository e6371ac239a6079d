// Reads ahead, on other threads, what the objects of scenes and templates name: templates, data, models, pictures.
#pragma once

#include "engine/core/asset_store.h"

#include <atomic>
#include <future>

namespace engine
{

class SceneFiles
{
public:
    // Those `before` are read first: scenes that come together share much.
    explicit SceneFiles(const std::vector<std::filesystem::path>& trees, std::shared_ptr<SceneFiles> before = {});
    ~SceneFiles();

    void Stop() { stop = true; } // they are not wanted any more
    float Progress() const;      // 0..1
    bool AreRead(std::chrono::seconds patience = {}) const;
    void Wait() const { reading.wait(); }
    // Hands them to the resources. What could not be read is read again, and named, when it is asked for.
    void Keep();

private:
    using Json = nlohmann::json;
    struct File
    {
        AssetStore::Key key;
        const detail::AssetKind* kind;
        std::filesystem::path path;
        std::unique_ptr<Asset> asset;
    };

    void Read(const std::vector<std::filesystem::path>& trees);
    void ReadModelsAndPictures();
    const Json* ReadDocument(const std::filesystem::path& path);
    void LookInto(const Json& json);
    void Find(const Json& paths, const detail::AssetKind& kind);

    std::shared_ptr<SceneFiles> before;               // until it is kept
    std::shared_ptr<std::set<AssetStore::Key>> known; // loaded, or read by the files before
    std::map<std::filesystem::path, Json> documents;
    std::vector<File> files;
    std::atomic<size_t> begun = 0, done = 0, count = 0;
    std::atomic<bool> stop = false;
    std::shared_future<void> reading;
};

}
