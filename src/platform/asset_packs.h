// Packs of content that the store delivers beside the game.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace platform
{

// A pack on its way. Look at it once in a frame.
struct PackRetrieval
{
    enum class Status { Pending, Retrieving, Available, Loading, Loaded, Failed, WaitingForWifi };
    Status status = Status::Pending;
    float progress = 0;           // 0..1
    std::filesystem::path folder; // where the pack is, once it is available
    std::string error;            // the store's name for what went wrong
    bool cancelled = false;       // it was no longer wanted
};

// Answers come in a later frame, never within the call.
class AssetPackService
{
public:
    virtual ~AssetPackService() = default;

    virtual bool IsDownloaded(std::string_view pack) const = 0;
    // In bytes; none where the store does not know the pack.
    virtual void GetSize(std::string_view pack, std::function<void(std::optional<uint64_t> size)> done) = 0;
    virtual std::shared_ptr<PackRetrieval> Retrieve(std::string_view pack) = 0;
    virtual void Remove(std::string_view pack, std::function<void(bool removed)> done = {}) = 0;
    // The store's own question, whether a pack that waits for Wi-Fi may come over the mobile network.
    virtual void AskForMobileData(std::function<void(bool accepted)> done) = 0;
};

AssetPackService& AssetPacks();

}
