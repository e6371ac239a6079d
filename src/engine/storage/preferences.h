// The saved game, a key-value store of what is remembered between runs: whole numbers, numbers and texts by key.
//
// Values are kept in memory and written by Save, as one transaction that is whole or not there, whenever the
// program dies; the end of the game saves too. A key that was never set differs from one set to 0. Main
// thread only.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine::preferences
{

// The file to use from now on; it is opened on first use. Without a call that is the game's own in its data
// folder.
void Open(const std::filesystem::path& file);
// Saves, and lets go of the file until the next use.
void Close();

// The fallback where the key is absent or holds another kind of value.
int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetText(std::string_view key, std::string_view fallback = "");

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);

bool Has(std::string_view key);
void Delete(std::string_view key);
void DeleteAll();
void Save();

// What is paid and what it buys must not be saved apart. While one of these lives Save only takes note, and at its end all is
// saved as one:
//
//     const preferences::Together purchase;
//     item.UpdatePreferences();
//     wallet.Pay(price);
class Together
{
public:
    Together();
    ~Together();
    Together(const Together&) = delete;
    Together& operator=(const Together&) = delete;
};

}
