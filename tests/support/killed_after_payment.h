// What the next start finds of a game that was killed right after coins were paid or taken.
//
//     KilledAfterPayment game;
//     Buy(car);
//     game.Restart();     // to what was on the disk then
#pragma once

#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "framework/items/coin_wallet.h"

#include <filesystem>
#include <utility>

class KilledAfterPayment
{
public:
    KilledAfterPayment()
    {
        engine::preferences::Save();
        wallet = std::exchange(framework::coinWallet.UpdateCoinBalance, [](int change) {
            wallet(change);
            std::filesystem::remove_all(Disk());
            std::filesystem::copy(engine::files::DataFolder(), Disk(), std::filesystem::copy_options::recursive);
        });
    }
    ~KilledAfterPayment()
    {
        framework::coinWallet.UpdateCoinBalance = wallet;
        std::filesystem::remove_all(Disk());
    }
    void Restart() { engine::preferences::Open(Disk() / "preferences.db"); }

private:
    static std::filesystem::path Disk() { return std::filesystem::temp_directory_path() / "killed"; }
    static inline void (*wallet)(int change);
};
