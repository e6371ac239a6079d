// A city of one square kilometre, as heavy as the game's heaviest evening: 20,000 things at rest, 1,600 lamps, 200 walkers,
// 400 zones, traffic that looks ahead with three casts in every step, and three cameras on one of the cars.
#pragma once

#include "engine/render/camera.h"
#include "engine/render/texture.h"

#include <memory>
#include <vector>

struct City
{
    std::vector<engine::Object*> cars;
    engine::Camera *view, *mirror, *map; // the player's; the other two draw into pictures
    std::unique_ptr<engine::RenderTexture> mirrorPicture, mapPicture;
};

// In the active scene, and the same each time.
City BuildCity(int cars = 200);
