// Holds what the instructor says against the road, while a driver of the tests drives.
//
//     ToldTruth told;
//     while (driver.Drive()) Frames(1), told.Look(driver);
//     EXPECT_EQ(told.wrong, "");
#pragma once

#include "engine/physics/physics.h"
#include "support/lesson_driver.h"

class ToldTruth
{
public:
    std::string wrong; // what was told, and where

    void Look(const LessonDriver& driver)
    {
        constexpr float Longest = 3; // seconds for which one may read what is no longer so
        const auto hud = UIManager::Instance();
        const auto level = GamePlayManager::Instance();
        const Notice* notice = hud ? hud->Told() : nullptr;
        if (!notice || !level || !level->myCar || time::Scale() == 0) return;
        const Object& car = level->myCar->Owner();
        staleFor = notice->Holds() ? 0 : staleFor + time::Delta();
        if (staleFor > Longest) Note(*notice, car, "still"), staleFor = 0;
        if (std::exchange(last, notice->Words()) == last) return;
        if (!IsTrue(notice->text.Data, driver, car)) Note(*notice, car, "wrongly");
    }

private:
    void Note(const Notice& notice, const Object& car, const char* how)
    {
        wrong += fmt::format("{} told at {:.0f},{:.0f}: {}\n", how, car.Position().x, car.Position().z, notice.Words());
    }

    // Of whoever drives as he should.
    static bool IsTrue(std::string_view key, const LessonDriver& driver, const Object& car)
    {
        constexpr std::string_view Left[] = {"L2.Left", "L2.Last", "L4.Again", "L8.Patient", "L20.Left"},
                                   Right[] = {"L2.Right", "L6.Next", "L20.Right"};
        constexpr std::string_view Mistakes[] = {
            "Rules.StopAtFlag",      "Rules.Missed",        "Rules.Forward", "Rules.Pavement.Early",
            "Rules.WrongSide.Early", "Rules.Park.Behind",   "Rules.Reverse", "Rules.Astray",
            "Rules.ParkInReverse",   "Rules.StopSign.Late", "Rules.Late",    "Rules.Speed.TooSlow"};
        const auto isIn = [&](const auto& keys) { return std::ranges::count(keys, key) > 0; };
        if (isIn(Left) || isIn(Right)) return driver.TurnsLeftNext() == isIn(Left);
        if (key == "Goal.SpotRight" || key == "Goal.SpotLeft")
        {
            // Behind a checkpoint, maybe.
            const auto goals = GamePlayManager::Instance()->GoalsAhead();
            const auto isSpot = [](const Object* goal) { return !goal->Get<MainParker>()->_checkpoint; };
            return driver.ComesOnRight((*std::ranges::find_if(goals, isSpot))->Position()) == (key == "Goal.SpotRight");
        }
        return key == "Rules.LetIn" ? HasRoom(car) : !isIn(Mistakes);
    }

    // To drive on.
    static bool HasRoom(const Object& car)
    {
        constexpr float Nose = 2.5f, Room = 2, High = 1, Wide = 0.6f; // metres
        const auto hit = physics::SphereCast({car.ToWorld({0, High, Nose}), car.Forward()}, Wide, Room);
        return !hit || &hit->collider->Owner().Root() == &car;
    }

    std::string last;
    float staleFor = 0; // seconds
};
