// Cars on the screens of older versions: the showroom with its palettes, and what a level end shows of them.

#include "core/once.h"
#include "core/open_screens.h"
#include "core/state/cars.h"
#include "core/state/drive_result.h"
#include "core/state/progress.h"
#include "economy/score_manager.h"
#include "engine/render/camera.h"
#include "engine/ui/interface.h"
#include "framework/dialogs/dialog_instance.h"
#include "framework/game/game_manager.h"
#include "garage/offers/car_upsell_manager.h"
#include "garage/offers/first_offers.h"
#include "older/garage/end_hints.h"
#include "older/garage/end_offers.h"
#include "older/garage/option_buttons.h"
#include "older/screens/small_displays.h"
#include "support/interface_test.h"
#include "support/new_game_test.h"
#include "ui/rewards/crate_manager.h"
#include "vehicle/cameras/car_bounds.h"
#include "vehicle/looks/cars.h"

using namespace KRVGameConstants;

namespace
{

class ShowroomSceneTest : public NewGameTest
{
protected:
    void Open(const std::string& car = DefaultCar)
    {
        CurrentCar = car;
        scenes::Load("Showroom");
        Seconds(1);
    }
    // "PictureOf/Rims/0": of the options in the order in which they stand.
    std::vector<OlderOptionButton*> Options(const std::string& palette) const
    {
        return FindObject("/Palettes/Looks/" + palette)->GetAllInChildren<OlderOptionButton>();
    }
    void Tap(const std::string& palette, size_t option)
    {
        Options(palette).at(option)->OnButtonClick();
        Seconds(0.1f);
    }
    bool IsPriceOpen() const { return ui::IsShown(*FindObject("/Palettes/Pricing")); }
    const CarOptions& Car() const { return *CarCustomisation::Instance()->Options(); }
};

}

TEST_F(ShowroomSceneTest, ItsCameraFramesACityCarAndACoach)
{
    for (const char* car : {"sq_hbk_001", "ts_911_001", "ts_bus_010"})
    {
        Open(car);
        const auto* shown = FindObject("/Showroom/CarSpawnPoint")->GetInChildren<Cars>();
        ASSERT_TRUE(shown) << car;
        const Bounds body = BodyBounds(shown);
        const auto& camera = *FindObject("/Showroom/Turn/Tilt/Camera")->Get<Camera>();
        float left = 1e9f, right = -1e9f;
        for (int corner = 0; corner < 8; ++corner)
        {
            const Vector3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
            const Vector3 seen = camera.WorldToScreen(shown->Owner().ToWorld(body.center + body.extents * side));
            EXPECT_GT(seen.z, 0) << car;
            left = std::min(left, seen.x);
            right = std::max(right, seen.x);
        }
        const float width = camera.WorldToScreen(camera.Owner().Position() + camera.Owner().Forward()).x * 2;
        EXPECT_GT(left, -0.1f * width) << car;
        EXPECT_LT(right, 1.1f * width) << car;
        EXPECT_GT(right - left, 0.35f * width) << car;
    }
}

TEST_F(ShowroomSceneTest, AnOptionIsTriedOnAndBoughtAboveItsButton)
{
    Open();
    ScoreManager::SetCoinBalance(450);
    EXPECT_FALSE(Options("Colors").at(0)->IsLocked()) << "a car has one of its colours";
    EXPECT_FALSE(FindObject("/Palettes/Looks/Spoilers")->IsActive()) << "this car has no place for one";
    Tap("Rims", 1);
    EXPECT_TRUE(IsPriceOpen());
    EXPECT_TRUE(ui::Shows("300"));
    Tap("Decals", 0);
    EXPECT_TRUE(ui::Shows("100")) << "the price of the one that was tapped last";
    Tap("Decals", 0);
    EXPECT_TRUE(IsPriceOpen()) << "only in the garage a second tap closes it";
    Tap("Rims", 1);
    EXPECT_TRUE(ui::Press("/Palettes/Pricing/Coins"));
    Seconds(0.3f);
    EXPECT_FALSE(IsPriceOpen());
    EXPECT_FALSE(Options("Rims").at(1)->IsLocked());
    EXPECT_EQ(Car().Chosen(CustomiseOptions::RIMS), 1);
    EXPECT_EQ(ScoreManager::GetCoinBalance(), 150);
    EXPECT_EQ(services.analytics.Count("select_customisation"), 4);
}

TEST_F(ShowroomSceneTest, WhatSuitsTheCarComesFirstAndEachTimeTheNextOneIsTriedOn)
{
    Open();
    auto& order = FindObject("/Palettes/Looks/Rims")->Add<ReOrderOptions>();
    order.kind = "rim";
    const std::vector<OlderOptionButton*> authored = Options("Rims");
    Seconds(0.4f);
    EXPECT_EQ(Options("Rims"), authored) << "the first time all stay, and the first one is tried";
    EXPECT_TRUE(IsPriceOpen());
    EXPECT_EQ(Stored<int>("rim_upsell_counter", 0), 0);

    first_offers::End();
    order.UpdateOrder();
    EXPECT_EQ(Options("Rims"), (std::vector{authored[3], authored[2], authored[0], authored[1]}));
    EXPECT_EQ(Stored<int>("rim_upsell_counter", 0), 1);
    Stored<int>("rim_upsell_counter", 0) = 9;
    order.UpdateOrder(); // the last one, then from the start
    EXPECT_EQ(Stored<int>("rim_upsell_counter", 0), 0);
}

// ------------------------------------------------------------------------------------------------------------------

class OlderOffersTest : public NewGameTest
{
};

TEST_F(OlderOffersTest, EachHandPointsOnceAndNeverAtTheMonster)
{
    const auto isSeen = [&] {
        Object& hand = CreateObject("Hand");
        hand.Add<GameOverHandTapPrice>();
        Frames(2);
        return hand.IsActive();
    };
    KRVGameConstants::car.CarName = "ts_suv_002";
    EXPECT_TRUE(isSeen());
    EXPECT_FALSE(isSeen());
    KRVGameConstants::car.CarName = "kv_czy_001";
    Object& hand = CreateObject("Hand");
    hand.Add<GameOverTutorial>();
    Frames(2);
    EXPECT_FALSE(hand.IsActive());
    EXPECT_TRUE(WasOnce("custTut"));
}

TEST_F(OlderOffersTest, ThePaletteHasOneOptionUntilOffersAreKnown)
{
    for (const bool isKnown : {false, true})
    {
        Object& palette = CreateObject("Palette");
        Object &first = CreateObject("First", &palette), &second = CreateObject("Second", &palette);
        first.Add<Box>().position = {0, 10};
        second.Add<Box>().position = {0, -90};
        Object& glow = CreateObject("Glow", &palette);
        glow.Add<Image>();
        glow.Add<DisableAlpha>();
        auto& onboarding = palette.Add<DisableForOnboarding>();
        onboarding.kind = "color";
        onboarding.childsCount = {first};
        onboarding.Onboarding();
        EXPECT_EQ(first.IsActive(), isKnown);
        EXPECT_EQ(second.Get<Box>()->position.y, isKnown ? -90 : 10);
        EXPECT_EQ(glow.Get<Image>()->color.a, isKnown ? 1 : 0);
        first_offers::End();
    }
}

TEST_F(OlderOffersTest, ABoughtCarComesOntoTheStageOfTheScene)
{
    IsCarUnlocked(DefaultCar) = true;
    for (int i = 0; i < CarUpsellManager::CountToShowPopup; ++i) CarUpsellManager::CountWin();
    ScoreManager::SetCoinBalance(9000);
    GameManager::Instance()->SelectWorld(1);
    GameManager::Instance()->Levels->SetSelected(4);
    LastPlayedLevelNo = 4;
    drive::Ended(true);
    scenes::Load("GameOver");
    Frames(2);
    Object& set = CreateObject("Set");
    set.SetActive(false);
    auto& reveal = CreateObject("Reveal").Add<UpsellCarReveal>();
    reveal.carSet = set;
    reveal.gameOverUI = {FindObject("/Result")->Add<engine::Group>()};
    reveal.spawner = reveal.Owner().Add<InstantiateVehicle>();
    Seconds(1);
    EXPECT_TRUE(ui::Press("Buy"));
    Seconds(0.3f);
    EXPECT_TRUE(ui::Press("YesButton"));
    Seconds(0.3f);
    EXPECT_TRUE(set.IsActive());
    EXPECT_TRUE(reveal.Owner().GetInChildren<Cars>());
    EXPECT_FALSE(reveal.gameOverUI[0]->interactable);
    reveal.Later();
    Seconds(0.5f);
    EXPECT_FALSE(set.IsActive());
    EXPECT_TRUE(reveal.gameOverUI[0]->interactable);
    EXPECT_EQ(DialogInstance::ShownCount(), 0) << "the popup holds nobody up";
}

TEST_F(OlderOffersTest, TheCratesTellWhatWasInThem)
{
    auto& display = CreateObject("Display").Add<InterimRewardsDisplay>();
    const auto text = [](const char* name) { return &CreateObject(name).Add<Text>(); };
    display.VIP_keys_Panel = CreateObject("VipKeys");
    display.VIP_coins_Panel = CreateObject("VipCoins");
    display.VIP_Car_Panel = CreateObject("VipCar");
    display.VIP_keys_count = text("Count");
    display.VIP_Double_keys_count = text("Doubled");
    Frames(2);
    CrateManager::opened(Crate::VIP, {PriceOptions::KEYS, 3});
    EXPECT_TRUE(display.VIP_keys_Panel->IsActive());
    EXPECT_FALSE(display.VIP_coins_Panel->IsActive() || display.VIP_Car_Panel->IsActive());
    EXPECT_EQ(display.VIP_keys_count->text + display.VIP_Double_keys_count->text, "36");
    CrateManager::opened(Crate::VIP, {});
    EXPECT_TRUE(display.VIP_Car_Panel->IsActive());
    EXPECT_FALSE(display.VIP_keys_Panel->IsActive());
}

using ColorPickerTest = InterfaceTest;

TEST_F(ColorPickerTest, TakesNoColourFromWhereThePictureIsClear)
{
    Object& car = Add("Car", {0, 0, 512, 320});
    auto& picker = car.Add<ColorPicker>();
    picker.colorPallette = resources::Load<Texture>("CarsImage/ts_911_001_Image");
    Object& marker = Add("Marker", {0, 0, 10, 10}, &car);
    picker.picker = marker;
    int picked = 0;
    picker.onColorPicked.Add(&picker, [&](Color) { ++picked; });
    Frames(2);
    picked = 0;
    Tap({260, 150}); // the car
    EXPECT_EQ(picked, 1);
    const Color color = picker.pickedColor;
    EXPECT_LT(color.r + color.g + color.b, 3);
    const Vector3 place = marker.LocalPosition();
    Tap({4, 316}); // beside it
    EXPECT_EQ(picked, 1);
    EXPECT_TRUE(picker.pickedColor == color && marker.LocalPosition() == place);
    picker.alphaTolerancy = 255;
    Tap({4, 316});
    EXPECT_EQ(picked, 2);
}
