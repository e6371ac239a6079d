#include "engine/storage/preferences.h"

#include "engine/core/runtime.h"
#include "engine/storage/files.h"
#include "engine/storage/preference_file.h"
#include "engine/storage/save_state.h"

#include <bit>
#include <optional>
#include <set>

namespace engine
{

namespace
{

struct Store
{
    explicit Store(const std::filesystem::path& path) : file(path, values) {}

    PreferenceMap values;
    PreferenceFile file;
    std::set<std::string> changed; // since the last save
    bool isKept = file.IsWritable();
};

std::filesystem::path chosen;
int together = 0; // how many Together live
std::optional<Store> store;

Store& Opened()
{
    if (!store) store.emplace(chosen.empty() ? files::DataFolder() / "preferences.db" : chosen);
    return *store;
}

template <class T>
T Get(std::string_view key, T fallback)
{
    auto& values = Opened().values;
    auto found = values.find(key);
    if (found == values.end()) return fallback;
    const T* value = std::get_if<T>(&found->second);
    return value ? *value : fallback;
}

// To the last bit, so that 0 and -0 are told apart.
bool IsSame(const Preference& a, const Preference& b)
{
    auto *x = std::get_if<float>(&a), *y = std::get_if<float>(&b);
    return x && y ? std::bit_cast<uint32_t>(*x) == std::bit_cast<uint32_t>(*y) : a == b;
}

void Set(std::string_view key, Preference value)
{
    auto [entry, isNew] = Opened().values.try_emplace(std::string(key), value);
    if (!isNew && IsSame(entry->second, value)) return;
    entry->second = std::move(value);
    store->changed.insert(entry->first);
}

// Saves what is left when the game ends or goes into the background, where it may be ended without notice.
class PreferencesSystem : public System
{
public:
    ~PreferencesSystem() override { preferences::Close(); }
    void OnPause(bool paused) override
    {
        if (paused) preferences::Save();
    }
};
ENGINE_SYSTEM(PreferencesSystem, 0)

}

void preferences::Open(const std::filesystem::path& file)
{
    Close();
    chosen = file;
}

void preferences::Close()
{
    if (!store) return;
    Save();
    store.reset();
}

int preferences::GetInt(std::string_view key, int fallback) { return Get(key, fallback); }
float preferences::GetFloat(std::string_view key, float fallback) { return Get(key, fallback); }
std::string preferences::GetText(std::string_view key, std::string_view fallback)
{
    return Get(key, std::string(fallback));
}

void preferences::SetInt(std::string_view key, int value) { Set(key, value); }
void preferences::SetFloat(std::string_view key, float value) { Set(key, value); }
void preferences::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

bool preferences::Has(std::string_view key) { return Opened().values.contains(key); }

void preferences::Delete(std::string_view key)
{
    auto found = Opened().values.find(key);
    if (found == store->values.end()) return;
    store->changed.insert(found->first);
    store->values.erase(found);
}

void preferences::DeleteAll()
{
    for (auto& [key, value] : Opened().values) store->changed.insert(key);
    store->values.clear();
}

const PreferenceMap& preferences::All() { return Opened().values; }

preferences::Together::Together() { ++together; }
preferences::Together::~Together()
{
    --together;
    Save();
}

void preferences::Save()
{
    if (!store || store->changed.empty() || together > 0) return;
    store->isKept = store->file.Write(store->changed, store->values);
    if (store->isKept) store->changed.clear();
}

void preferences::CopyLog()
{
    if (store) store->file.CopyLog();
}

bool preferences::AreKept() { return !store || store->isKept; }

}
