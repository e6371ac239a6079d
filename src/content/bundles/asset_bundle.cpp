#include "content/bundles/asset_bundle.h"

#include "content/transfer/sha256.h"
#include "engine/net/untrusted_json.h"
#include "engine/storage/files.h"

#include <cstring>

namespace fs = std::filesystem;

// "BUNDLE1\n", the CRC-32 of all that follows, the length of the list, the list, and the files in its order. Numbers have four bytes,
// the least significant first. The list: {"files": [{"path": "CarsPrefab/ts_suv_002.template.json", "size": 310}]}

namespace
{

constexpr std::string_view BundleMark = "BUNDLE1\n";

[[noreturn]] void Damaged() { throw std::runtime_error("the bundle is damaged"); }

std::string_view TakeBytes(std::string_view& rest, uint64_t count)
{
    if (count > rest.size()) Damaged();
    const std::string_view taken = rest.substr(0, count);
    rest.remove_prefix(count);
    return taken;
}

uint32_t TakeBundleNumber(std::string_view& rest)
{
    uint32_t number;
    std::memcpy(&number, TakeBytes(rest, sizeof number).data(), sizeof number);
    return number;
}

void WriteUnpacked(const fs::path& file, std::string_view content)
{
    fs::create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary);
    stream.write(content.data(), static_cast<std::streamsize>(content.size()));
    stream.close();
    if (!stream) throw std::runtime_error("the bundle can't be unpacked");
}

fs::path FolderOf(const std::string& bundle) { return files::Inside(AssetBundle::Folder(), bundle).value(); }

}

uint32_t Crc32(std::string_view bytes)
{
    static constexpr auto table = [] {
        std::array<uint32_t, 256> table{};
        for (uint32_t i = 0; i < table.size(); ++i)
        {
            table[i] = i;
            for (int bit = 0; bit < 8; ++bit) table[i] = (table[i] >> 1) ^ (table[i] & 1 ? 0xedb88320u : 0);
        }
        return table;
    }();
    uint32_t crc = ~0u;
    for (const char byte : bytes) crc = (crc >> 8) ^ table[(crc ^ static_cast<uint8_t>(byte)) & 0xff];
    return ~crc;
}

fs::path AssetBundle::Folder() { return files::DataFolder() / "bundles"; }

std::shared_ptr<AssetBundle> AssetBundle::Unpack(const fs::path& file, const std::string& name)
{
    const std::optional<std::string> content = files::Read(file);
    std::string_view rest = content ? *content : std::string_view();
    if (TakeBytes(rest, BundleMark.size()) != BundleMark) Damaged();
    const uint32_t crc = TakeBundleNumber(rest);
    if (crc != Crc32(rest)) Damaged();
    const auto list = net::ParseUntrustedJson(TakeBytes(rest, TakeBundleNumber(rest)));

    const fs::path folder = FolderOf(name);
    fs::remove_all(folder); // what an older one has left
    std::shared_ptr<AssetBundle> bundle(new AssetBundle(name));
    bundle->sha256 = Sha256(*content);
    for (const auto& entry : list.value().at("files"))
    {
        const std::string& path = entry.at("path").get_ref<const std::string&>();
        const auto target = files::Inside(folder, path);
        if (!target) Damaged();
        WriteUnpacked(*target, TakeBytes(rest, entry.at("size").get<uint64_t>()));
        bundle->files.push_back(path);
    }
    return bundle;
}

void AssetBundle::Open() { resources::AddFolder(FolderOf(name)); }
void AssetBundle::Close() { resources::RemoveFolder(FolderOf(name)); }

static std::string WithoutEnding(const std::string& file)
{
    return file.substr(0, file.find('.', file.rfind('/') + 1)); // + 1: 0 where there is no folder
}

std::vector<std::string> AssetBundle::PathsOf(std::string_view assetName) const
{
    std::vector<std::string> paths;
    for (const std::string& file : files)
        if (fs::path(WithoutEnding(file)).filename() == assetName) paths.push_back(WithoutEnding(file));
    return paths;
}

fs::path AssetBundle::FileOf(std::string_view assetName) const
{
    const auto found = std::ranges::find_if(
        files, [&](const std::string& file) { return fs::path(WithoutEnding(file)).filename() == assetName; });
    return found == files.end() ? fs::path() : FolderOf(name) / *found;
}
