#include "garage/lent_car.h"

#include "core/state/cars.h"
#include "core/state/run.h"

using namespace KRVGameConstants;

namespace
{
// While a car is lent: the player's own, and the one that a test drive has put aside.
const Stored<std::string> OwnCar{"OwnCarWhileLent", ""}, OwnPreviousCar{"OwnPreviousCarWhileLent", ""};
}

void LentCar::Take(const std::string& car)
{
    GiveBack();
    const preferences::Together loan;
    OwnCar = CurrentCar;
    OwnPreviousCar = PreviousSelectedCar;
    PreviousSelectedCar = CurrentCar;
    CurrentCar = car;
    isDrivingLevelSpecific = true;
}

void LentCar::GiveBack()
{
    if (OwnCar == "") return;
    const preferences::Together loan;
    CurrentCar = OwnCar;
    PreviousSelectedCar = OwnPreviousCar;
    OwnCar.Reset();
    OwnPreviousCar.Reset();
    isDrivingLevelSpecific = false;
}

void TestDrive::End()
{
    if (!isTestDriving) return;
    const preferences::Together end;
    isTestDriving = false;
    CurrentCar = PreviousSelectedCar;
}
