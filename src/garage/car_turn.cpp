#include "garage/car_turn.h"

#include "core/state/cars.h"
#include "core/state/run.h"

using namespace KRVGameConstants;

namespace
{

constexpr CarTurn ByClaim[]{CarTurn::Lent, CarTurn::Tried, CarTurn::Offered, CarTurn::Linked};

Stored<std::string> OwnCarMeanwhile{"OwnCarWhileLent", ""}; // set while it is another's turn
Stored<std::string> CarOf(CarTurn turn) { return {"CarTurn_" + std::string(EnumName(turn)), ""}; }
Stored<bool> IsOver(CarTurn turn) { return {"CarTurnIsOver_" + std::string(EnumName(turn)), false}; }

void PutInPlace()
{
    const bool isTested = car_turn::IsOn(CarTurn::Tried);
    if (isTestDriving != isTested) isTestDriving = isTested;
    for (CarTurn turn : ByClaim)
        if (car_turn::IsOn(turn)) return void(CurrentCar = CarOf(turn));
    CurrentCar = OwnCarMeanwhile;
    OwnCarMeanwhile.Reset();
}

}

bool car_turn::IsOn(CarTurn turn) { return CarOf(turn).IsSet(); }

void car_turn::Finish(CarTurn turn)
{
    if (IsOn(turn)) IsOver(turn) = true;
}

bool car_turn::IsFinished(CarTurn turn) { return IsOver(turn); }

std::string car_turn::OwnCar() { return OwnCarMeanwhile.IsSet() ? OwnCarMeanwhile : CurrentCar; }

void car_turn::Begin(CarTurn turn, const std::string& car)
{
    const preferences::Together change;
    if (!OwnCarMeanwhile.IsSet()) PreviousSelectedCar = OwnCarMeanwhile = CurrentCar;
    CarOf(turn) = car;
    IsOver(turn).Reset();
    PutInPlace();
}

void car_turn::End(CarTurn turn)
{
    if (!IsOn(turn)) return;
    const preferences::Together change;
    CarOf(turn).Reset();
    IsOver(turn).Reset();
    PutInPlace();
}

void car_turn::EndAll()
{
    if (isTestDriving && !IsOn(CarTurn::Tried)) // an older version's
    {
        isTestDriving = false;
        CurrentCar = PreviousSelectedCar;
    }
    for (CarTurn turn : ByClaim) End(turn);
}

void car_turn::Choose(const std::string& car)
{
    const preferences::Together change;
    EndAll();
    CurrentCar = PreviousSelectedCar = car;
}
