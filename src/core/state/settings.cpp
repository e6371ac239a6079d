#include "core/state/settings.h"

#include "core/state/cars.h"

namespace KRVGameConstants
{

Stored<int, float> tiltSensitivity() { return {"sensitivity" + CurrentCar.Get(), 5, Saves::Later}; }

}
