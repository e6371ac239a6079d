// What is chosen for a car is seen on it: every option, on every car that offers it.

#include "vehicle/looks/car_customisation.h"

#include "garage/catalogue/car_dynamic_data.h"
#include "support/engine_test.h"

using enum CustomiseOptions;

class CarCustomisationTest : public EngineTest
{
protected:
    CarCustomisationTest()
    {
        Instantiate(*resources::Load<Object>("Services"));
        Frames(2);
    }

    static CarCustomisation& Place(const std::string& id)
    {
        return *Instantiate(*resources::Load<Object>("CarsPrefab/" + id)).Get<CarCustomisation>();
    }
    static const Material& Paint(const CarCustomisation& car)
    {
        const auto& body = *car.Owner().Find("Body")->Get<MeshRenderer>();
        for (int i = 0; i < body.MaterialCount(); ++i)
            if (body.SharedMaterial(i)->name == "Paint") return *body.SharedMaterial(i);
        throw std::runtime_error("a body without paint");
    }
    // Models that are seen below the object.
    static std::string Shown(const Object& place)
    {
        std::string parts;
        for (auto* renderer : place.GetAllInChildren<MeshRenderer>())
            if (renderer->model) parts += std::string(renderer->part) + " ";
        return parts;
    }
};

TEST_F(CarCustomisationTest, EveryCarWearsWhatItOffers)
{
    log::Capture log;
    for (const std::string& id : CarDynamicData::Ids())
    {
        CarCustomisation& car = Place(id);
        Frames(1);
        ASSERT_TRUE(car.Options()) << id;
        Object &wheel = *car.Owner().Find("Wheels/FrontLeft"), &rear = *car.Owner().Find("Spoiler");
        const std::string ownSpoiler = Shown(rear) + Shown(*car.Owner().Find("Wing"));
        const Color ownColour = Paint(car).color;
        const float tyre = wheel.Get<MeshRenderer>()->WorldBounds().extents.y;
        std::set<std::string> looks;
        for (const OptionKind& each : OptionKinds)
            for (int option = 0; option < car.Options()->Count(each.kind); ++option)
            {
                car.Show(each.kind, option);
                Frames(1);
                const std::string rim = Shown(*wheel.Find("Rim"));
                const Material& paint = Paint(car);
                const Object& glow = car._glow->Owner();
                const uint8_t* below = paint.texture ? paint.texture->pixels.data() : nullptr; // a decal, or stripes
                looks.insert(
                    fmt::format("{}|{}|{}|{}|{}", rim, Shown(rear), ColorToHex(paint.color),
                                below ? paint.texture->path + fmt::format("{}", fmt::join(below, below + 3, " ")) : "",
                                glow.IsActive() ? ColorToHex(car._glow->color) : ""));
                const bool hasOwn = !Shown(*car.Owner().Find("Wing")).empty();
                EXPECT_FALSE(each.kind == SPOILERS && (hasOwn || std::ranges::count(Shown(rear), ' ') != 1))
                    << id << " wears two spoilers";
                if (each.kind != RIMS) continue;
                EXPECT_EQ(std::ranges::count(rim, ' '), 1) << id << " wears " << rim;
                for (auto* shown : wheel.Find("Rim")->GetAllInChildren<MeshRenderer>())
                    EXPECT_NEAR(shown->WorldBounds().extents.y / tyre, 0.7f, 0.04f) << id << ": " << rim;
            }
        size_t offered = 0;
        for (const OptionKind& each : OptionKinds) offered += car.Options()->Count(each.kind);
        EXPECT_EQ(looks.size(), offered) << id << " has options that look the same";

        car.ApplyCustomOptions();
        Frames(1);
        EXPECT_EQ(Shown(*wheel.Find("Rim")), "RimFrontLeft ") << id;
        EXPECT_EQ(Shown(rear) + Shown(*car.Owner().Find("Wing")), ownSpoiler) << id;
        EXPECT_EQ(Paint(car).color, ownColour) << id;
        car.Owner().Destroy();
        Frames(1);
    }
    for (const log::Line& line : log.Lines()) EXPECT_LT(line.level, log::Level::Warning) << line.text;
}

TEST_F(CarCustomisationTest, ADecalLeavesTheChosenPaintBelowIt)
{
    CarCustomisation& car = Place("ts_suv_002");
    Frames(1);
    car.Options()->Choose(COLORS, 2);
    car.Options()->Choose(DECALS, 1); // flames around the nose
    car.ApplyCustomOptions();
    const Color paint = car.Swatch(COLORS, 2);
    const auto& tail = Paint(car).texture->pixels;
    EXPECT_EQ(ColorToHex({tail[0] / 255.0f, tail[1] / 255.0f, tail[2] / 255.0f}), ColorToHex(paint));
}

TEST_F(CarCustomisationTest, ATryOnIsNotKeptAndAChoiceIs)
{
    CarCustomisation& car = Place("ts_cup_001");
    Frames(1);
    std::vector<CustomiseOptions> selected;
    car.OptionSelected.Add(&car, [&](CustomiseOptions kind) { selected.push_back(kind); });
    car.OptionClicked(RIMS, 2);
    EXPECT_EQ(Shown(*car.Owner().Find("Wheels/BackRight/Rim")), "Propeller ");
    EXPECT_TRUE(selected.empty());
    Restart();
    Instantiate(*resources::Load<Object>("Services"));
    Frames(2);
    CarCustomisation& next = Place("ts_cup_001");
    Frames(1);
    EXPECT_EQ(Shown(*next.Owner().Find("Wheels/BackRight/Rim")), "RimBackRight ");

    next.Options()->VideosLeft(RIMS, 2) = 1;
    EXPECT_TRUE(next.Options()->CountVideo(RIMS, 2));
    Restart();
    Instantiate(*resources::Load<Object>("Services"));
    Frames(2);
    CarCustomisation& last = Place("ts_cup_001");
    Frames(1);
    EXPECT_EQ(Shown(*last.Owner().Find("Wheels/BackRight/Rim")), "Propeller ");
}

TEST_F(CarCustomisationTest, ACarThatStandsInTheFirstSceneWearsItToo)
{
    CarOptions(CarDynamicData::Find("ts_suv_002")).Choose(RIMS, 0);
    Restart();
    scenes::Load("TestTrack");
    Frames(4);
    EXPECT_EQ(Shown(*FindObject("/Player/Wheels/BackRight/Rim")), "Turbine ");
}
