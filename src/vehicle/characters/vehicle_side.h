#pragma once

// Of the car, where people get in; of a parking spot: RIGHT is ahead of it, LEFT behind it.
enum class VehicleSide { LEFT, RIGHT };
