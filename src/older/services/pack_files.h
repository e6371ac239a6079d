// The files that the older loaders download, and their way here: it is watched over as that of all downloads is.
#pragma once

#include "content/transfer/download_process.h"
#include "engine/core/routine.h"

namespace packs
{

// By a name that may come from outside: empty for one that would lead out of the folder.
std::string FileOf(const std::string& name);
bool IsHere(const std::string& file);
void Delete(const std::string& file);

// Packs that are known by their address and version, and may be cleared away at any time.
std::string CachedFile(const std::string& address, int version);
void ClearCache();

struct Transfer
{
    std::shared_ptr<DownloadRequest> request; // none before it begins, and for a file of this device
    std::string error;                        // empty: the file came, or is still on its way

    float Progress() const { return request ? request->Progress() : 0; }
    void Abort() const
    {
        if (request) request->Stop();
    }
};

// From a server, or a folder: "file:///home/cars/van". An older file stays until the new one is whole.
Routine Fetch(std::string address, std::string file, ExpectedFile expected, std::shared_ptr<Transfer> transfer);

}
