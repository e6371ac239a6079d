// One file with a few of the things that otherwise stand in assets/resources. tools/bundles/make_bundles.py makes them.
#pragma once

#include "engine/core/assets.h"

#include <memory>

class AssetBundle
{
public:
    // Unpacks the file, which may take longer than a frame. Throws where it is damaged.
    static std::shared_ptr<AssetBundle> Unpack(const std::filesystem::path& file, const std::string& name);
    // Where they are unpacked: a folder that holds nothing else.
    static std::filesystem::path Folder();

    const std::string name;
    std::string sha256; // of its file

    // From then on all resources find what is in here, as long as they have no such thing themselves.
    void Open();
    void Close(); // what was taken from it stays

    // By the last part of its path: "ts_suv_002" for CarsPrefab/ts_suv_002. None where it holds no such thing.
    template <class T>
    T* LoadAsset(std::string_view assetName) const
    {
        for (const std::string& path : PathsOf(assetName))
            if (T* asset = resources::Load<T>(path)) return asset;
        return nullptr;
    }

    // The unpacked file itself; empty where there is none.
    std::filesystem::path FileOf(std::string_view assetName) const;

private:
    explicit AssetBundle(std::string name) : name(std::move(name)) {}
    std::vector<std::string> PathsOf(std::string_view assetName) const; // without their endings

    std::vector<std::string> files;
};

using BundlePointer = std::shared_ptr<AssetBundle>;

uint32_t Crc32(std::string_view bytes);
