// The bundles that the older loaders have opened, each known by the path of its file and a version.
#pragma once

#include "content/bundles/asset_bundle.h"
#include "engine/core/routine.h"

#include <map>

class AssetBundleRefManager
{
public:
    struct AssetBundleRef
    {
        BundlePointer assetBundle;
        int version;
        std::string url;
    };
    static inline std::map<std::string, AssetBundleRef> dictAssetBundleRefs; // by path and version in one

    static bool hasAssetBundle(const std::string& url, int version);      // it is open
    static BundlePointer OpenBundle(const std::string& url, int version); // none where it isn't
    // Opens it where it isn't open. None, and logged, for a damaged one.
    static BundlePointer getAssetBundle(const std::string& url, int version);
    static BundlePointer downloadAssetBundle(const std::string& url, int version);
    // For whoever may wait: unpacked by another thread, so that no picture is late. Afterwards it is open, or damaged.
    static Routine OpenInBackground(std::string url, int version);

    // What was taken from a bundle stays for as long as something refers to it. `allObjects`: what nothing refers to goes at once.
    static void Unload(const std::string& url, int version, bool allObjects);
    static void UnloadAll();

    // By the name of the file.
    static bool isAssetBundleLoaded(const std::string& name); // by whichever loader
    static void UnloadByName(const std::string& name);
};
