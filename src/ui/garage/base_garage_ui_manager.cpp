#include "ui/garage/base_garage_ui_manager.h"

#include "core/state/cars.h"
#include "core/state/progress.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "framework/localisation/global_localisation.h"
#include "garage/car_deal.h"
#include "garage/car_turn.h"
#include "garage/catalogue/car_dynamic_data.h"
#include "levels/level_data_manager.h"
#include "races/challenge_data.h"
#include "services/video_countdown.h"
#include "ui/audio/audio_manager.h"
#include "ui/garage/base_garage.h"

SCENE_FIELDS(BaseGarageUIManager, MAXSpeed, MAXHealth, CarNameText, CarNumber, CarSpeed, CarHealth, ownCar,
             CarSpeedFill, CarHealthFill, SelectCurrentCar, CoinsButton, BluePrintsButton, KeysButton, WatchVideoButton,
             TestDriveVideoButton, TestDriveButton, TestDriveInfoText, UnlockVehicleLabel, UnlockByXPLabel, XPBadge,
             BluePrintsPanel, bpCountText, bpImage, blueprintData, Picture, DownloadButton, DesignerCarBrandImage,
             CustOptionsDummyPanel, BottomButtonsPanel, TopButtonPanel)
SCENE_OPERATIONS(BaseGarageUIManager, SetTestDriveDrivingText)

using namespace KRVGameConstants;

namespace
{

void Show(const Ref<Object>& button, bool isOffered, const std::string& label)
{
    if (!button) return;
    button->SetActive(isOffered);
    if (Object* text = button->Find("Label"); text && isOffered) text->Get<Text>()->SetText(label);
}

void Write(const Ref<Text>& text, const std::string& words)
{
    if (text) text->SetText(words);
}

}

// A free drive that begins anew names its city: it may be another one than the last.
static std::string WayOn(const BaseGarage& garage)
{
    const BaseGarage::WayOn way = garage.LeadsTo();
    const Level* city = way == BaseGarage::WayOn::Street && !garage.CameFromStreet()
                            ? LevelOf(ChapterMode::FreeDrive, BaseGarage::City())
                            : nullptr;
    return city ? GlobalLocalisation::FormatText("Garage.ToCity", {city->Name()})
                : GlobalLocalisation::GetTextOrKey(fmt::format("Garage.To{}", EnumName(way)));
}

// A test drive begins at once: a lesson, where neither the city nor a race is open.
static std::string TestDriveOn(const BaseGarage& garage)
{
    using enum BaseGarage::WayOn;
    const auto levels = LevelDataManager::Instance();
    const auto newest = [&](ChapterMode chapter) { return levels ? levels->GetLastUnlockedLevelRelative(chapter) : 1; };
    const Level* drive = garage.CameFromStreet()      ? SelectedOf<Level>()
                         : garage.LeadsTo() == Street ? LevelOf(ChapterMode::FreeDrive, BaseGarage::City())
                         : garage.LeadsTo() == Race
                             ? LevelOf(ChapterMode::Challenge, ChallengeData::Instance()->NextRace())
                             : nullptr;
    const std::string name =
        drive ? drive->Name() : GlobalLocalisation::FormatText("Level.Name", {newest(ChapterMode::Career)});
    const char* key = garage.LeadsTo() == Race ? "Garage.TestRaceInfo" : "Garage.TestDriveInfo";
    return GlobalLocalisation::FormatText(key, {name});
}

void BaseGarageUIManager::OnCreate()
{
    auto* garage = Get<BaseGarage>();
    if (!garage) return;
    garage->_vehicleChanged.Add(this, &BaseGarageUIManager::UpdateVehicleDetails);
    garage->_categoryChanged.Add(this, &BaseGarageUIManager::UpdateCategoryDetails);
}

void BaseGarageUIManager::UpdateCategoryDetails(VehicleCategory category)
{
    if (DesignerCarBrandImage) DesignerCarBrandImage->SetActive(category == VehicleCategory::Economy);
}

void BaseGarageUIManager::SetTestDriveDrivingText() const
{
    Show(TestDriveButton, true, GlobalLocalisation::GetTextOrKey("Garage.Driving"));
}

void BaseGarageUIManager::UpdateVehicleDetails(const DynamicCarProperties& car)
{
    log::Debug("Car Changed :{}", car.CarName);
    Write(CarNameText, GlobalLocalisation::GetTextOrKey(car.CarName));
    Write(CarNumber,
          fmt::format("{}/ {}", Get<BaseGarage>()->Index() + 1, Get<BaseGarage>()->LocalGarageOrder().size()));
    Write(CarSpeed, std::to_string(car.Speed));
    Write(CarHealth, std::to_string(car.Health));
    Write(ownCar, car_turn::OwnCar() == car.CarName ? "" : OwnCarFacts());
    speed = static_cast<float>(car.Speed) / static_cast<float>(MAXSpeed);
    health = static_cast<float>(car.Health) / static_cast<float>(MAXHealth);
    if (UnlockVehicleLabel) UnlockVehicleLabel->SetActive(!CarDeal(car).isOwn);
    if (CustOptionsDummyPanel) CustOptionsDummyPanel->SetActive(car.CustomiseOption != 0);

    const bool isHere = Get<BaseGarage>()->CurrentVisibleCar();
    if (Picture)
    {
        Picture->Owner().SetActive(!isHere);
        Picture->sprite = isHere ? nullptr : resources::Load<Sprite>("CarsImage/" + car.CarName + "_Image");
    }
    ShowButtons(car, isHere);
}

void BaseGarageUIManager::ShowButtons(const DynamicCarProperties& car, bool isHere)
{
    const CarDeal deal(car);
    const bool isDriven = car_turn::OwnCar() == car.CarName;
    const int levels = CarDynamicData::Instance()->GetTestDriveBalance(car.CarName);
    const auto offer = [&](const Ref<Object>& button, bool isOffered, const std::string& label) {
        Show(button, isHere && isOffered, label);
    };

    const auto price = [&](PriceOptions currency) { return std::to_string(PriceOf(car, currency).count); };
    offer(CoinsButton, deal.Sells(PriceOptions::COINS), price(PriceOptions::COINS));
    offer(BluePrintsButton, deal.Sells(PriceOptions::BLUEPRINTS), price(PriceOptions::BLUEPRINTS));
    offer(KeysButton, deal.Sells(PriceOptions::KEYS), price(PriceOptions::KEYS));

    constexpr std::string_view Several = "ChapterUnlockPopup.FreeDriveWatchAdText";
    offer(WatchVideoButton, deal.offersVideo, counted::Text(VideosToOwn(car), Several));
    offer(TestDriveVideoButton, deal.offersTestDriveVideo, counted::Text(VideosToTry(car), Several));
    offer(TestDriveButton, deal.isTestDriveReady,
          isDriven ? fmt::format("{}({})", GlobalLocalisation::GetTextOrKey("Garage.Driving"), levels)
                   : GlobalLocalisation::FormatText("GameOver.TestDriveButton", {levels}));
    offer(SelectCurrentCar, deal.isOwn, GlobalLocalisation::GetTextOrKey(isDriven ? "Garage.Driving" : "Garage.Drive"));

    std::string info;
    if (isTestDriving && CurrentCar == car.CarName)
        info = GlobalLocalisation::GetTextOrKey("Garage.Testing");
    else if (deal.offersTestDriveVideo)
        info = GlobalLocalisation::GetTextOrKey(
            Get<BaseGarage>()->LeadsTo() == BaseGarage::WayOn::Race ? "Garage.TestRaceOffer" : "Garage.TestDriveOffer");
    else if (deal.isTestDriveReady)
        info = TestDriveOn(*Get<BaseGarage>());
    else if (deal.offersVideo)
        info = GlobalLocalisation::GetTextOrKey("Garage.VideoInfo");
    else if (deal.isOwn)
        info = WayOn(*Get<BaseGarage>());
    if (deal.needsExperience)
        info = GlobalLocalisation::FormatText("Garage.YourRank", {totalXPCount.Get()}) +
               (info.empty() ? "" : " · " + info);
    Write(TestDriveInfoText, isHere ? info : GlobalLocalisation::GetTextOrKey("CarAway.Title"));
    if (DownloadButton) DownloadButton->SetActive(!isHere);
    offer(UnlockByXPLabel, deal.needsExperience, GlobalLocalisation::FormatText("Garage.Experience", {car.XPValue}));
    if (XPBadge) XPBadge->Require(car.XPValue);

    const BlueprintsData* prints =
        isHere && blueprintData && deal.needsOwnBluePrints ? blueprintData->Find(car.CarName) : nullptr;
    if (BluePrintsPanel) BluePrintsPanel->SetActive(prints);
    for (const Ref<Object>& panel : {BottomButtonsPanel, TopButtonPanel})
        if (panel) panel->SetActive(!prints);
    if (!prints) return;
    Write(bpCountText, fmt::format("{}/{}", BluePrintsOf(car.CarName).Get(), prints->count));
    if (bpImage && prints->image) bpImage->sprite = prints->image;
}

// The hall is quiet.
void BaseGarageUIManager::OnEnable()
{
    if (const auto audio = AudioManager::Instance()) audio->MuteSfx(true);
}

void BaseGarageUIManager::OnDisable()
{
    if (const auto audio = AudioManager::Instance()) audio->MuteSfx(false);
}

void BaseGarageUIManager::OnFrame()
{
    const float share = 1 - std::exp(-10 * time::RealDelta());
    for (auto [bar, full] : {std::pair(CarSpeedFill.Get(), speed), {CarHealthFill.Get(), health}})
        if (bar) bar->fillAmount = Lerp(bar->fillAmount, full, share);
}
