#include "freedrive/blueprints/blueprints_notification_handler.h"

#include "content/asset_bundle_download_manager.h"
#include "core/services/event_manager.h"
#include "core/state/cars.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/core/field_types.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/group.h"
#include "framework/localisation/global_localisation.h"
#include "freedrive/blueprints/blueprint_collectors.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "guidance/minimap/minimap_ui_handler.h"
#include "levels/level_data_manager.h"
#include "play/hud/notifications.h"

SCENE_FIELDS(BlueprintsNotificationHandler, blueprintData, notifiCation, bpCountText, carNameText, carImage,
             unlockPanel, UnlockedCarText, newCarName, rewardCarImage)
SCENE_NEEDS(BlueprintsNotificationHandler, blueprintData, notifiCation, bpCountText, carImage, unlockPanel,
            UnlockedCarText, rewardCarImage)
SCENE_OPERATIONS(BlueprintsNotificationHandler, DriveNow, Close)

using namespace KRVGameConstants;

namespace
{

// From right to left the newer thing comes first.
std::string InReadingOrder(const std::string& first, const std::string& second)
{
    return Canvas::readsFromRight ? second + " " + first : first + " " + second;
}

std::string InCapitals(const char* key)
{
    return engine::text::ToUpper(GlobalLocalisation::GetTextOrKey(key), GlobalLocalisation::LanguageCode());
}

}

void BlueprintsNotificationHandler::OnStart()
{
    CarSpecificBluePrintCollector::found.Add(this, &BlueprintsNotificationHandler::GetCarname);
}

void BlueprintsNotificationHandler::GetCarname(const std::string& car)
{
    lastCollectedBPName = car;
    const BlueprintsData* prints = blueprintData->Find(car);
    if (!prints) return;
    const int count = BluePrintsOf(car);
    carImage->SetSprite(prints->image);
    bpCountText->SetText(InReadingOrder(InCapitals("Ingame.BPFound.Text"), fmt::format("{}/{}", count, prints->count)));
    if (carNameText)
        carNameText->SetText(
            GlobalLocalisation::FormatText("Ingame.BPFound.Car", {GlobalLocalisation::GetTextOrKey(car)}));
    notifiCation->SetActive(true);
    if (!std::exchange(hearsDisplay, true)) EventManager::ToggleHUD.Add(this, [this](bool on) { isDriving = on; });
    StopRoutines();
    StartRoutine(HideNotification());
    partShown(car);
    if (const auto record = CarDynamicData::Find(car); record && record->isAssetBundle)
        AssetBundleDownloadManager::LoadCarAsset(car, [](Object&) {}); // it is here by the time that all are found
    if (IsCarUnlocked(car)) ShowNewCar();
}

Routine BlueprintsNotificationHandler::HideNotification()
{
    constexpr float Stays = 7, ToRead = 3; // seconds; what was read doesn't come back
    for (float shown = 0; shown < Stays;)
    {
        // A passenger who asks for a ride comes before it, and so do the large map and the instructor, whose place it takes.
        const auto instructor = LowerNotificationSystem::Instance();
        const bool isSilent = !instructor || !instructor->speech.Said();
        const bool isSeen = isDriving && !MiniMapVariables::isFullScreen && isSilent;
        if (auto* all = notifiCation->Get<engine::Group>()) all->SetShown(isSeen);
        if (isSeen || shown > ToRead) shown += time::Delta();
        co_await NextFrame();
    }
    notifiCation->SetActive(false);
}

void BlueprintsNotificationHandler::ShowNewCar()
{
    notifiCation->SetActive(false);
    time::Hold(*this, 0);
    rewardCarImage->SetSprite(blueprintData->Find(lastCollectedBPName)->image);
    UnlockedCarText->SetText(
        InReadingOrder(InCapitals("UnlockPopup.YouUnlocked.Text"),
                       fmt::format("<color=yellowDeep>{}</color>", InCapitals("UnlockPopup.NewCar.Text"))));
    if (newCarName) newCarName->SetText(GlobalLocalisation::GetTextOrKey(lastCollectedBPName));
    unlockPanel->SetActive(true);
    carShown(lastCollectedBPName, blueprintData->CountForKey(lastCollectedBPName));
}

void BlueprintsNotificationHandler::DriveNow()
{
    car_turn::Choose(lastCollectedBPName);
    levelFromSource = "car_rare_bps_congratulation";
    carAnswered(lastCollectedBPName, true);
    time::Release(*this);
    levels::Restart();
}

void BlueprintsNotificationHandler::Close()
{
    carAnswered(lastCollectedBPName, false);
    time::Release(*this);
    unlockPanel->SetActive(false);
}
