R"glsl(
// A corner of a model, and the place of the object that shows it: the rows of its matrix.
#ifdef VERTEX
layout(location = 0) in vec3 corner;
layout(location = 1) in vec4 cornerNormal; // w: 1 where it belongs to something that stands on the ground
layout(location = 2) in vec2 cornerUv;
layout(location = 3) in vec4 cornerColor;
layout(location = 4) in float section;
layout(location = 5) in vec4 row0;
layout(location = 6) in vec4 row1;
layout(location = 7) in vec4 row2;
layout(location = 8) in float firstLook;
uniform samplerBuffer looks; // four for each section, as below
invariant gl_Position;

vec3 InWorld()
{
    vec4 at = vec4(corner, 1);
    return vec3(dot(row0, at), dot(row1, at), dot(row2, at));
}

vec4 Look(int part) { return texelFetch(looks, int(firstLook + section) * 4 + part); }
vec4 Tint() { return Look(0); }
vec4 Glow() { return Look(1); }       // w: how far the surface colours it
vec4 Finish() { return Look(2); }     // roughness, metal, share of rooms that are lit
vec4 PictureArea() { return Look(3); } // offset, scale
#endif
)glsl"
