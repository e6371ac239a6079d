// The streets as one sees them and drives on them: asphalt with its markings, kerbs, pavements, bridges and tunnels.
#pragma once

#include "city/mesh_tiles.h"
#include "city/street_network.h"

namespace city
{

inline constexpr float KerbHeight = 0.15f;
inline constexpr float PortalDepth = 11; // metres of wall at the mouth of a tunnel

void BuildStreets(const StreetNetwork& network, const Terrain& terrain, MeshTiles& meshes);

// From the kerb to the far edge of the pavement.
float SideWidth(const Street& street);
// The same half way round a corner: where two streets part at a sharp angle there is less room.
float SideInCorner(const Curve& corner, const Street& street, const Street& next);

}
