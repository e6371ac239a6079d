// The catalogue comes from outside: whatever stands in it must be read as meant, or not at all.

#include "garage/catalogue/car_record.h"
#include "support/engine_test.h"
#include <nlohmann/json.hpp>

namespace
{
// Parsing and reading both throw on bad input, so a sample meant to test the reading must itself
// be correct JSON.
DynamicCarProperties Read(const char* json) { return DynamicCarProperties(Json::parse(json)); }
}

// A missing field and one that can't be understood are not always treated alike: without a type
// the car is a CAR, but the unknown type "TANK" makes it an SUV. Numbers lose their fraction, so
// 3.9 becomes 3 and 0.7 counts as false. A name that is no text becomes empty.
TEST(CarRecordTest, WhatIsMissingOrUnknownHasItsDefault)
{
    const auto bare = Read(R"({"Name": "ts_suv_002"})");
    EXPECT_EQ(bare.CarName, "ts_suv_002");
    EXPECT_EQ(bare.CarType, VehicleTypes::CAR);
    EXPECT_TRUE(bare.ColorPricing.empty() && bare.RimPricing.empty());

    const auto odd =
        Read(R"({"Name": 7, "Typ": "TANK", "Catgry": "sport", "IsU": 0.7, "No": 3.9, "New": [], "U_Key": 1})");
    EXPECT_EQ(odd.CarName, "");
    EXPECT_EQ(odd.CarType, VehicleTypes::SUV);
    EXPECT_EQ(odd.CarCategory, VehicleCategory::Economy);
    EXPECT_FALSE(odd.IsCarUnlocked);
    EXPECT_TRUE(odd.UnlockByKeys);
    EXPECT_EQ(odd.CarNumbInGarage, 3);
}

TEST(CarRecordTest, OptionsWithoutAPriceListHaveTheUsualPrice)
{
    // Here 5 allows colours and rims but no spoilers. The first two have no list, so each gets
    // four usual entries, while the decals keep the two that are given.
    const auto car = Read(R"({"Cust_Op": 5, "DecalPrc": [{"V": 2, "C": 500, "Lab": 1}, {"V": 0, "Lab": 7}]})");
    ASSERT_EQ(car.ColorPricing.size(), 4u);
    EXPECT_EQ(car.ColorPricing[3].color, (Color{0, 0, 0, 1}));
    EXPECT_EQ(car.RimPricing.size(), 4u);
    EXPECT_TRUE(car.SpoilerPricing.empty());

    EXPECT_EQ(car.PriceOf(CustomiseOptions::DECALS, 0).Coins, 500);
    EXPECT_EQ(car.PriceOf(CustomiseOptions::DECALS, 1).Label, CustomOptionType::NONE);
    // An index outside the list, on either side, gives a usual price of one video and does not
    // fail, so callers can't tell from the price whether the option exists.
    for (int beyond : {-1, 2, 100}) EXPECT_EQ(car.PriceOf(CustomiseOptions::DECALS, beyond).VideoAds, 1);
}

// Writing brings the record into one form: 0.125 is shortened to 0.12, a missing V is written as
// 1, and colours get eight capital digits without a prefix. Usual prices are written out too, but
// a kind that the car does not allow is left out.
TEST(CarRecordTest, WhatIsWrittenReadsBackTheSame)
{
    auto car =
        Read(R"({"Name": "cg_911_001", "Typ": "SPORTS_CAR", "Catgry": "Hypercars", "LnCoin_Val": 70, "Cam_Mrgn": 0.125,
                        "IsAB": 1, "Cust_Op": 3, "ColorPrc": [{"Col": "#ff0000"}, {"V": 0, "K": 4, "Col": "0xff800080"}]})");
    const Json written = car.Serialize();
    EXPECT_EQ(written["Cam_Mrgn"], 0.12);
    EXPECT_EQ(written["ColorPrc"],
              Json::parse(R"([{"V": 1, "Col": "FF0000FF"}, {"V": 0, "K": 4, "Col": "FF800080"}])"));
    EXPECT_EQ(written["DecalPrc"].size(), 4u);
    EXPECT_FALSE(written.contains("RimPrc"));
    // Compares two written records, not the one first read, because the shortening has already
    // happened once. From then on, reading and writing must change nothing.
    EXPECT_EQ(DynamicCarProperties(written).Serialize(), written);
    EXPECT_EQ(written["Typ"], "SPORTS_CAR");
}

TEST(CarRecordTest, ColoursAreReadInEveryNotation)
{
    // The digits are red, green, blue and alpha, with or without a prefix, so 80 in the second
    // place is a green of 128 / 255. Without alpha the colour is opaque, the seven digits of the
    // third case give an opaque one too, and "NULL" is wholly transparent.
    const struct
    {
        const char* text;
        Color color;
    } cases[] = {{"#ff8000", {1, 128 / 255.0f, 0, 1}},
                 {"0xff800080", {1, 128 / 255.0f, 0, 128 / 255.0f}},
                 {"FF8000F", {1, 128 / 255.0f, 0, 1}},
                 {"NULL", {0, 0, 0, 0}}};
    for (const auto& [text, color] : cases) EXPECT_EQ(hexToColor(text), color) << text;
    const std::vector<Color> paints = StringArrayToColorArray({"#ff8000", "0x00ff00"});
    EXPECT_EQ(StringArrayToColorArray(ColorArrayToStringArray(paints)), paints);
    EXPECT_EQ(ColorArrayToStringJson({{1, 0, 0, 1}, {0, 0, 1, 1}}), "[FF0000FF,0000FFFF]");
}

// These values stop the reading with an exception instead of falling back to a default: wrong
// kinds of value, numbers too large for their field (3e9 for an int, 1e300 for a float), lists of
// the wrong shape, and names with a slash or backslash. Case matters for colours: "null" is
// refused, though "NULL" is read.
TEST(CarRecordTest, RefusesWhatMakesNoSense)
{
    for (const char* json :
         {"[]", R"({"No": "1"})", R"({"No": 3e9})", R"({"Hgt_Off": 1e300})", R"({"IsU": true})", R"({"Typ": 1})",
          R"({"RimPrc": {}})", R"({"RimPrc": [1]})", R"({"ColorPrc": [{"Col": "null"}]})",
          R"({"ColorPrc": [{"Col": "ff80"}]})", R"({"ColorPrc": [{"Col": "-1ff00"}]})", R"({"Name": "../preferences"})",
          R"({"Name": "cars/ts_suv_002"})", R"({"Name": "a\\b"})"})
        EXPECT_ANY_THROW(Read(json)) << json;
}
