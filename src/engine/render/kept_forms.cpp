#include "engine/render/kept_forms.h"

#include "engine/render/model_shape.h"
#include "engine/storage/files.h"

#include <cstring>
#include <mutex>

namespace engine
{

namespace
{
// One more after each change to how models are simplified, to which of their parts are, and to Vertex.
constexpr uint64_t MethodVersion = 2;
constexpr uintmax_t MostKept = 200 << 20;

uint64_t HashOf(std::string_view bytes) { return std::hash<std::string_view>()(bytes) + MethodVersion; }

template <class T>
void Put(std::string& bytes, const std::vector<T>& values)
{
    const uint64_t count = values.size();
    bytes.append(reinterpret_cast<const char*>(&count), sizeof count);
    bytes.append(reinterpret_cast<const char*>(values.data()), count * sizeof(T));
}

template <class T>
std::vector<T> TakeList(std::string_view& bytes)
{
    uint64_t count = 0;
    const size_t head = std::min(sizeof count, bytes.size());
    std::memcpy(&count, bytes.data(), head);
    bytes.remove_prefix(head);
    std::vector<T> values(std::min<uint64_t>(count, bytes.size() / sizeof(T)));
    if (!values.empty()) std::memcpy(static_cast<void*>(values.data()), bytes.data(), values.size() * sizeof(T));
    bytes.remove_prefix(values.size() * sizeof(T));
    return values;
}

// Whether the file was whole: it ends with the hash of what stands before.
bool ReadKept(const std::filesystem::path& file, const std::vector<const ModelShape*>& shapes)
{
    const std::optional<std::string> content = files::Read(file);
    uint64_t hash = 0;
    if (!content || content->size() < sizeof hash) return false;
    std::string_view bytes(*content);
    std::memcpy(&hash, bytes.end() - sizeof hash, sizeof hash);
    bytes.remove_suffix(sizeof hash);
    if (hash != HashOf(bytes)) return false;
    for (const ModelShape* shape : shapes) shape->ReadLevels(bytes);
    return true;
}

void Keep(const std::filesystem::path& file, const std::vector<const ModelShape*>& shapes)
{
    std::string bytes;
    for (const ModelShape* shape : shapes) shape->WriteLevels(bytes);
    const uint64_t hash = HashOf(bytes);
    bytes.append(reinterpret_cast<const char*>(&hash), sizeof hash);

    static std::mutex oneAtATime; // several workers read models
    const std::lock_guard lock(oneAtATime);
    // Those of models that have changed since would stay for ever: where there are too many, all are made anew.
    std::error_code error;
    uintmax_t size = bytes.size();
    for (std::filesystem::directory_iterator entry(file.parent_path(), error), end; entry != end;
         entry.increment(error))
        if (const uintmax_t its = entry->file_size(error); !error) size += its; // a stray folder has none
    if (size > MostKept) std::filesystem::remove_all(file.parent_path(), error);
    files::WriteCache(file, bytes);
}
}

void ModelShape::WriteLevels(std::string& bytes) const
{
    std::vector<char> areThere;
    for (const auto& level : simplified) areThere.push_back(level != nullptr);
    Put(bytes, areThere);
    for (const auto& level : simplified)
        if (level) Put(bytes, level->sections), Put(bytes, level->vertices), Put(bytes, level->indices);
}

void ModelShape::ReadLevels(std::string_view& bytes) const
{
    simplified.clear();
    for (const char isThere : TakeList<char>(bytes))
    {
        auto& level = simplified.emplace_back();
        if (!isThere) continue;
        level = std::make_unique<ModelShape>();
        level->bounds = bounds;
        level->foot = foot;
        level->sections = TakeList<Section>(bytes);
        level->vertices = TakeList<Vertex>(bytes);
        level->indices = TakeList<uint32_t>(bytes);
    }
}

void PrepareLevelsOfDetail(std::string_view file, const std::vector<const ModelShape*>& shapes)
{
    const auto kept = files::DataFolder() / "model_forms" / fmt::format("{:016x}", HashOf(file));
    if (ReadKept(kept, shapes)) return;
    for (const ModelShape* shape : shapes)
        for (const float size :
             {0.1f, std::numeric_limits<float>::infinity()}) // the second may have been drawn by hand
            shape->LevelOfDetail(size);
    Keep(kept, shapes);
}

}
