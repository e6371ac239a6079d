// The streets as one sees them and drives on them: asphalt with its markings, kerbs, pavements, bridges and tunnels.
#pragma once

#include "city/mesh_tiles.h"
#include "city/street_network.h"

namespace city
{

inline constexpr float KerbHeight = 0.15f;
inline constexpr float KerbWidth = 0.25f, Skirt = 0.6f; // down into the ground, so that no gap shows
// Of a pavement's edge: an upright one is a black line across a square.
inline constexpr float EdgeSlope = 0.3f, EdgeDrop = 0.04f;
inline constexpr float PortalDepth = 11; // metres of wall at the mouth of a tunnel

void BuildStreets(const StreetNetwork& network, const Terrain& terrain, MeshTiles& meshes);
void BuildJunction(const StreetNetwork& network, const Node& node, MeshTiles& meshes); // one of them

// From the kerb to the far edge of the pavement.
float SideWidth(const Street& street);
// The same half way round a corner: where two streets part at a sharp angle there is less room.
float SideInCorner(const Curve& corner, const Street& street, const Street& next);

}
