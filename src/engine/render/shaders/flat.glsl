R"glsl(
// The interface: coloured triangles, with the texture's opacity multiplied in beforehand.
uniform mat4 place;
uniform sampler2D picture;

#ifdef VERTEX
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
out vec2 at;
out vec4 tint;

void main()
{
    at = uv;
    tint = vec4(color.rgb * color.a, color.a);
    gl_Position = place * vec4(position, 0, 1);
}
#endif

#ifdef FRAGMENT
in vec2 at;
in vec4 tint;
out vec4 result;

void main()
{
    result = texture(picture, at) * tint;
}
#endif
)glsl"
