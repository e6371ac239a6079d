// Asset packs are folders: the game ships them in assets/packs, and what was retrieved stands in the data
// folder.
#pragma once

#include "platform/asset_packs.h"

#include <map>

namespace platform
{

class FolderAssetPacks : public AssetPackService
{
public:
    bool IsDownloaded(std::string_view pack) const override;
    void GetSize(std::string_view pack, std::function<void(std::optional<uint64_t>)> done) override;
    std::shared_ptr<PackRetrieval> Retrieve(std::string_view pack) override;
    void Remove(std::string_view pack, std::function<void(bool)> done) override;
    void AskForMobileData(std::function<void(bool)> done) override;

private:
    std::map<std::string, std::weak_ptr<PackRetrieval>, std::less<>> retrievals; // by pack
};

}
