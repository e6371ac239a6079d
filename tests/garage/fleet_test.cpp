// Every car of the catalogue that ships, side by side on a wide road: it comes without a complaint, stands, drives off and
// brakes, and does so as a player expects of such a car.

#include "garage/catalogue/car_dynamic_data.h"
#include "support/engine_test.h"
#include "vehicle/driving/vehicle_control.h"

class FleetTest : public EngineTest
{
protected:
    FleetTest()
    {
        Object& ground = CreateObject("Ground");
        ground.SetPosition({0, -0.5f, 0});
        ground.Add<BoxCollider>().size = Vector3(10000, 1, 10000);
    }

    struct Driven
    {
        std::shared_ptr<DynamicCarProperties> record;
        VehicleControl* car;
    };
    std::vector<Driven> PlaceAll()
    {
        constexpr float Lane = 6; // metres
        std::vector<Driven> all;
        for (const auto& record : resources::Load<CarData>("Garage/CarData")->cardata)
        {
            const auto* prefab = resources::Load<Object>(CarDynamicData::LocalResourcePath + record->CarName);
            EXPECT_TRUE(prefab) << record->CarName;
            if (!prefab) continue;
            Object& car = Instantiate(*prefab, {Lane * static_cast<float>(all.size()), 0, 0}, Vector3(0));
            all.push_back({record, car.Get<VehicleControl>()});
        }
        return all;
    }
};

// Differences as eyes see them: 100 lies between black and white.
TEST_F(FleetTest, NoCarSellsAPaintThatLooksLikeAnotherOfItsOwn)
{
    const auto seen = [](Color color) {
        const auto linear = [](float part) { return std::pow((part + 0.055f) / 1.055f, 2.4f); };
        const Vector3 light{linear(color.r), linear(color.g), linear(color.b)};
        const float x = std::cbrt(glm::dot(light, {0.434f, 0.376f, 0.190f})),
                    y = std::cbrt(glm::dot(light, {0.213f, 0.715f, 0.072f})),
                    z = std::cbrt(glm::dot(light, {0.018f, 0.110f, 0.873f}));
        return Vector3(116 * y, 500 * (x - y), 200 * (y - z));
    };
    for (const auto& car : resources::Load<CarData>("Garage/CarData")->cardata)
        for (size_t one = 0; one < car->ColorPricing.size(); ++one)
            for (size_t other = 0; other < one; ++other)
                EXPECT_GT(glm::distance(seen(car->ColorPricing[one].color), seen(car->ColorPricing[other].color)), 18)
                    << car->CarName << " " << other << " and " << one;
}

// tools/models/fit_power.py reads what this and the next one record.
TEST_F(FleetTest, EveryCarStandsDrivesOffAndBrakes)
{
    log::Capture log;
    const std::vector<Driven> all = PlaceAll();
    ASSERT_GE(all.size(), 90u);
    Seconds(2);
    for (auto& [record, car] : all)
    {
        EXPECT_NEAR(car->Owner().Position().y, 0, 0.02f) << record->CarName;
        EXPECT_LT(car->speed, 0.01f) << record->CarName;
        EXPECT_EQ(car->carSetting.LimitForwardSpeed, record->Speed) << record->CarName;
        car->CarAccelForward(1);
    }
    Seconds(1);
    for (auto& [record, car] : all) EXPECT_LT(car->motorRPM, 2000) << record->CarName << " howls on spinning wheels";

    constexpr float Speed = 50;
    struct Stop
    {
        float from, speed, metres = 0;
    };
    std::map<std::string, Stop> stops;
    for (float seconds = 0; seconds < 15; seconds += FrameTime)
    {
        Frames(1);
        for (auto& [record, car] : all)
        {
            const float place = car->Owner().Position().z;
            const auto stop = stops.find(record->CarName);
            if (stop != stops.end() && stop->second.metres == 0 && car->speed < 1)
                stop->second.metres = (place - stop->second.from) * std::pow(Speed / stop->second.speed, 2.0f);
            if (stop != stops.end() || car->speed < Speed) continue;
            EXPECT_NEAR(DeltaAngle(0, car->Owner().Angles().y), 0, 0.5f) << record->CarName;
            stops[record->CarName] = {place, car->speed};
            car->CarAccelForward(0);
            car->CarAccelBack(-1);
        }
    }
    for (auto& [record, car] : all)
    {
        const float metres = stops[record->CarName].metres;
        RecordProperty(record->CarName + ".metres_50_0", fmt::format("{:.2f}", metres));
        const VehicleCategory shelf = record->CarCategory;
        const float most = shelf == VehicleCategory::Hypercars ? 13.5f
                           : shelf == VehicleCategory::Sport   ? 15.0f
                                                               : 22.0f;
        EXPECT_TRUE(metres > 10 && metres < most) << record->CarName << " stops after " << metres;
    }
    for (const log::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}

TEST_F(FleetTest, WhatCostsMoreIsBetterInSomethingThatOneFeels)
{
    const std::vector<Driven> all = PlaceAll();
    std::map<std::string, float> seconds, afterOne, afterThree,
        afterTen; // to a speed of 50; the speeds after so many seconds
    Seconds(1);
    for (auto& [record, car] : all) car->CarAccelForward(1);
    std::map<std::string, int> gears;
    for (float time = 0; time < 30; time += FrameTime)
    {
        Frames(1);
        for (auto& [record, car] : all)
        {
            if (car->speed >= 50) seconds.try_emplace(record->CarName, time);
            if (time >= 1) afterOne.try_emplace(record->CarName, car->speed);
            if (time >= 3) afterThree.try_emplace(record->CarName, car->speed);
            if (time >= 10) afterTen.try_emplace(record->CarName, car->speed);
            int& gear = gears[record->CarName];
            EXPECT_GE(car->currentGear, gear) << record->CarName << " hunts for a gear at " << car->speed;
            gear = car->currentGear;
        }
    }
    for (auto& [record, car] : all)
    {
        constexpr float InTime = 28; // to lift one's foot where 30 is allowed
        EXPECT_LT(afterOne[record->CarName], InTime) << record->CarName;
        RecordProperty(record->CarName + ".speed_after_10_s", fmt::format("{:.2f}", afterTen[record->CarName]));
        EXPECT_GT(car->speed, record->Speed * 0.96f) << record->CarName << " doesn't come to what the garage shows";
    }

    // Lessons are driven at 30 to 50, with many starts: there, too, one feels what one has saved for.
    constexpr float Felt = 1.2f, JustFelt = 1.05f;
    for (const auto& after : {afterOne, afterThree})
    {
        std::map<VehicleCategory, float> slowest, fastest;
        for (auto& [record, car] : all)
        {
            const float speed = after.at(record->CarName);
            float& least = slowest.try_emplace(record->CarCategory, speed).first->second;
            least = std::min(least, speed);
            fastest[record->CarCategory] = std::max(fastest[record->CarCategory], speed);
        }
        for (auto& [record, car] : all)
        {
            const VehicleCategory shelf = record->CarCategory;
            const bool isCoupe = record->CarAssetName == "Coupe" || record->CarAssetName == "Concept";
            const bool isSporty = shelf == VehicleCategory::Sport || shelf == VehicleCategory::Hypercars || isCoupe;
            if (isSporty || shelf == VehicleCategory::Executive)
                EXPECT_GT(after.at(record->CarName), fastest[VehicleCategory::Economy] * (isSporty ? Felt : JustFelt))
                    << record->CarName;
        }
        EXPECT_GT(slowest[VehicleCategory::Hypercars], after.at("sq_mus_001") * 1.1f)
            << "a hatchback leaves them behind";
        EXPECT_LT(slowest[VehicleCategory::HeavyDuty], slowest[VehicleCategory::Economy] * 0.8f);
    }

    constexpr float Seen = 1.8f; // on a speedometer that shows whole numbers
    for (auto& [slower, first] : all)
        for (auto& [faster, car] : all)
        {
            if (first == car || faster->CarCategory != slower->CarCategory || faster->Speed < slower->Speed) continue;
            EXPECT_GT(afterTen[faster->CarName], afterTen[slower->CarName] + Seen)
                << "one can't tell that " << faster->CarName << " is faster than " << slower->CarName;
        }

    for (auto& [own, first] : all)
        for (auto& [dear, car] : all)
        {
            if (!dear->UnlockByCoin || dear->CarCategory != own->CarCategory) continue;
            const float share = seconds[dear->CarName] / seconds[own->CarName];
            // A little more at the end is no comfort to whoever is left behind.
            const int faster = share > 1.03f ? 5 : 1;
            const bool isFaster = dear->Speed > own->Speed + faster, isStronger = dear->Health > own->Health;
            const bool isFirst = own->CarName == KRVGameConstants::DefaultCar;
            if (!isFirst && (!own->UnlockByCoin || own->CoinValue >= dear->CoinValue)) continue;
            const bool isBetter = isFirst ? isFaster && dear->Health >= own->Health && share < 1
                                          : isFaster || isStronger || share < 0.97f;
            EXPECT_TRUE(isBetter) << dear->CarName << " against " << own->CarName;
        }
}

TEST_F(FleetTest, OneZoneOfEachCarIsKnownAsACar)
{
    for (auto& [record, car] : PlaceAll())
    {
        int zones = 0;
        for (Collider* collider : car->Owner().GetAllInChildren<Collider>(true))
        {
            const Object& object = collider->Owner();
            EXPECT_EQ(object.HasTag("Car"), collider->isTrigger) << record->CarName;
            if (!collider->isTrigger) continue;
            ++zones;
            EXPECT_EQ(object.Parent()->Parent(), &car->Owner());
        }
        EXPECT_EQ(zones, 1) << record->CarName;
    }
}

TEST(CatalogueThatShipsTest, EachCategoryBeginsWithACarThatIsThere)
{
    std::set<VehicleCategory> begun;
    for (const auto& car : resources::Load<CarData>("Garage/CarData")->cardata)
    {
        const bool isFirst = begun.insert(car->CarCategory).second;
        EXPECT_FALSE(isFirst && car->isAssetBundle) << car->CarName;
        EXPECT_TRUE(car->Speed <= 300 && car->Health <= 10) << "the garage's bars end there: " << car->CarName;
        const bool canBeHad = car->UnlockByCoin || car->UnlockByKeys || car->UnlockByBluePrints || car->UnlockByXP ||
                              car->UnlockBySpecificBluePrints || car->CarName == KRVGameConstants::DefaultCar;
        EXPECT_TRUE(canBeHad) << car->CarName;
    }
    EXPECT_EQ(begun.size(), 5u);
}
