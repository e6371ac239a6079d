// The city as a street map: its streets, its water and its parks, drawn once into a picture.
#pragma once

#include "city/city_map.h"
#include "engine/render/texture.h"

namespace city_picture
{
inline constexpr float Half = city::Ground::Half; // metres that it reaches from the middle of the world
inline constexpr int Pixels = 2048;

// Dark, to lie over the road, or bright, to read the whole city.
std::unique_ptr<Texture> Draw(const city::CityMap& city, bool isBright);
}
