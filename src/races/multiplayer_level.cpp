#include "races/multiplayer_level.h"

#include "content/asset_bundle_download_manager.h"
#include "core/state/cars.h"
#include "core/state/neighbours.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "garage/catalogue/car_dynamic_data.h"

SCENE_FIELDS(MultiplayerLevel, VehicleName, RulesTarget, AIHealth, AIVehicles)

Object* MultiplayerLevel::GetAIVehicle(const std::string& playerCarName) const
{
    for (const Ref<Object>& candidate : AIVehicles)
    {
        if (!candidate) continue;
        std::string car = KRVGameConstants::neighbours.CarOfOpponent(*candidate);
        if (car.empty()) car = KRVGameConstants::DefaultCar;
        log::Debug("MultiPlayer_CarName :{}", car);
        const auto record = CarDynamicData::Find(car);
        const bool isAtHand = !record || !record->isAssetBundle || AssetBundleDownloadManager::IsCarDownloaded(car);
        if (!isAtHand) log::Debug("Multiplayer--> Asset bundle car Not downloaded ");
        if (isAtHand && car != playerCarName) return candidate;
    }
    return nullptr;
}

std::string MultiplayerLevel::GetAIVehicleName() const
{
    if (AIVehicles.empty()) return "";
    const auto& any = AIVehicles[engine::random::Int(0, static_cast<int>(AIVehicles.size()) - 1)];
    return any ? KRVGameConstants::neighbours.CarOfOpponent(*any) : "";
}
