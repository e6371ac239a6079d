// A careful driver wins every lesson at the first attempt, and touches nothing.

#include "engine/ui/interface.h"
#include "framework/game/game_manager.h"
#include "framework/items/level.h"
#include "framework/items/level_manager.h"
#include "support/engine_test.h"
#include "vehicle/vehicle_control.h"

using namespace engine;

namespace
{

using CoursesTest = EngineTest;

class Scratches : public Component
{
    COMPONENT(Scratches)

public:
    std::string hit;

private:
    void OnCollisionEnter(const Collision& collision) override { hit += collision.other->Owner().Path() + " "; }
};

// Steers towards a point of the ground at about 25 kilometres an hour.
void DriveTo(Vector2 point, const Object& car)
{
    auto& control = *car.Get<VehicleControl>();
    const Vector2 way = point - Vector2(car.Position().x, car.Position().z);
    const float wanted = glm::degrees(std::atan2(way.x, std::max(way.y, 3.0f)));
    control.CarSteer(Clamp(DeltaAngle(car.Angles().y, wanted) / 12, -1.0f, 1.0f));
    control.CarAccelForward(control.speed < 18 ? 0.7f : 0);
    control.CarAccelBack(control.speed > 24 ? -1 : 0);
}

}

TEST_F(CoursesTest, EveryLessonIsWonWithoutACrash)
{
    // By lesson: x and z of the points on the way. The others go straight on.
    std::map<int, std::vector<Vector2>> ways = {
        {303,
         {{2, 16}, {0.6f, 22}, {0.6f, 27}, {1.6f, 32}, {0.6f, 37}, {0.6f, 43}, {1.6f, 48}, {0.6f, 54}, {0.6f, 58}}},
        {306, {{1, 17}, {-0.6f, 23}, {-0.6f, 34}, {1.5f, 40}, {2, 57}, {0.6f, 63}, {0.6f, 69}}},
        {307, {{2, 18}, {-1.6f, 26}, {-1.6f, 34}, {1.6f, 41}, {2, 60}, {-1.6f, 66}, {-1.6f, 74}}},
        {308, {{2, 21}, {-1.2f, 31}, {1.6f, 42}, {-1.2f, 52}, {1.6f, 63}, {-1.2f, 73}}}};
    scenes::Load("Lessons");
    Frames(3);
    for (int lesson = 301; lesson <= 308; ++lesson)
    {
        framework::GameManager::Instance()->Levels->SetSelected(lesson);
        scenes::Load("Lesson");
        Seconds(0.5f);
        Object& car = *FindObject("/Player");
        const auto& scratches = car.Add<Scratches>();
        std::vector<Vector2>& way = ways[lesson];
        way.push_back({1.6f, 100});
        const auto& level = *framework::LevelManager::Instance();
        for (size_t next = 0; level.SecondsRunning < 40 && !level.IsLevelFinished; Frames(1))
        {
            while (next + 1 < way.size() && way[next].y < car.Position().z + 1) ++next;
            DriveTo(way[next], car);
        }
        EXPECT_TRUE(level.IsLevelFinished) << lesson;
        EXPECT_EQ(framework::LevelManager::Level()->StarsWonCount(), 3) << lesson;
        EXPECT_EQ(scratches.hit, "") << lesson;

        EXPECT_TRUE(ui::Press("Pause")); // just before the summary shows
        Frames(1);
        EXPECT_EQ(time::Scale(), 1);
    }
}
