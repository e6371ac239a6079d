R"glsl(
// A corner of a model, and the place of the object that shows it: the rows of its matrix.
#ifdef VERTEX
layout(location = 0) in vec3 corner;
layout(location = 1) in vec4 cornerNormal; // w: 1 where it belongs to something that stands on the ground
layout(location = 2) in vec2 cornerUv;
layout(location = 3) in vec4 cornerColor;
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
invariant gl_Position;

vec3 InWorld()
{
    vec4 at = vec4(corner, 1);
    return vec3(dot(row0, at), dot(row1, at), dot(row2, at));
}
#endif
)glsl"
