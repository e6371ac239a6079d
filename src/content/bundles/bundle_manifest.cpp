#include "content/bundles/bundle_manifest.h"

#include "engine/core/log.h"
#include "engine/net/untrusted_json.h"
#include "engine/storage/files.h"

std::optional<BundleManifest> ReadManifest(const AssetBundle& bundle)
try
{
    // Not as a resource: of several lists, that would always be the first.
    const auto text = files::Read(bundle.FileOf("AssetBundleManifest"));
    const auto list = net::ParseUntrustedJson(text.value_or("")).value();
    BundleManifest manifest;
    for (const auto& [name, entry] : list.get_ref<const nlohmann::json::object_t&>())
    {
        const bool isOld = entry.is_array(); // older content lists what a bundle needs, and no more
        manifest[name].needs = (isOld ? entry : entry.at("needs")).get<std::vector<std::string>>();
        if (!isOld) manifest[name].file = {entry.at("size").get<int64_t>(), entry.at("sha256").get<std::string>()};
    }
    return manifest;
}
catch (const std::exception& error)
{
    log::Error("the list of bundles is broken: {}", error.what());
    return std::nullopt;
}
