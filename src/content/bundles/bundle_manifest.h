// The list of all bundles, which is in a bundle of its own.
#pragma once

#include "content/bundles/asset_bundle.h"
#include "content/transfer/download_process.h"

#include <map>

// The folder of what is made for this kind of device, and the name of the bundle with the list.
inline constexpr const char* PlatformName = "Linux";

struct ListedBundle
{
    std::vector<std::string> needs; // also what these need
    ExpectedFile file;              // older lists don't say it
};
using BundleManifest = std::map<std::string, ListedBundle>; // by their names

std::optional<BundleManifest> ReadManifest(const AssetBundle& bundle); // none, and logged, for a broken one
