#include "content/load_dynamic_data.h"

#include "core/state/economy.h"
#include "core/state/run.h"
#include "economy/score_manager.h"
#include "services/firebase_remote_config.h"

SCENE_FIELDS(LoadDynamicData)

using namespace KRVGameConstants;

void LoadDynamicData::OnEnable()
{
    if (KRVFirebaseRemoteConfig::isFirebaseRemoteDataFetched)
        GrantStartingBalances();
    else
        KRVFirebaseRemoteConfig::OnFirebaseRemoteConfigDataFetched.Add(this, &LoadDynamicData::GrantStartingBalances);
}

void LoadDynamicData::GrantStartingBalances()
{
    static const Stored<bool> isOldPlayer{"YouAreOld", false}; // that it is there says it all
    if (isOldPlayer.IsSet()) return;
    const struct
    {
        int balance, amount;
        const Stored<int>& earned;
        void (*pay)(int);
    } gifts[] = {
        {ScoreManager::GetCoinBalance(), AdditionalGiveAwayCoins, CoinsEarned, ScoreManager::UpdateCoinBalance},
        {ScoreManager::GetBluePrintsBalance(), DefaultBPBalance, TotalBlueprintsEarned,
         ScoreManager::UpdateBluePrintBalance},
        {ScoreManager::GetKeysBalance(), DefaultKeyBalance, TotalKeysEarned, ScoreManager::UpdateKeysBalance},
    };
    for (const auto& gift : gifts)
        if (gift.balance <= 0)
        {
            gift.earned = gift.earned + gift.amount;
            gift.pay(gift.amount);
        }
    isOldPlayer = true;
}
