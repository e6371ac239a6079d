R"glsl(
// Billboards: triangles with a picture that stand in the world: particles, lines, text.
#ifdef VERTEX
layout(location = 0) in vec3 corner;
layout(location = 1) in vec2 cornerUv;
layout(location = 2) in vec4 cornerColor;
uniform float lift; // metres towards the camera, so that marks lie on the road and not in it
uniform float lit;  // 0: shows its own colour, 1: takes the light that is there
uniform float brightness;
out vec3 position;
out vec2 uv;
out vec4 color;

void main()
{
    position = corner;
    uv = cornerUv;
    vec3 there = lightAbove.rgb * 0.8 + lightBelow.rgb * 0.4 + keyLight.rgb * 0.45;
    const vec3 lamps = vec3(0.30, 0.27, 0.23); // at night; else snow would fall black before a lit street
    vec3 light = mix(vec3(1), max(there, lamps), lit);
    color = vec4(ToLight(cornerColor.rgb) * light * brightness, cornerColor.a);
    vec3 toEye = eye.xyz - corner;
    gl_Position = viewProjection * vec4(corner + toEye * min(lift / length(toEye), 0.5), 1);
}
#endif

#ifdef FRAGMENT
uniform sampler2D picture;
uniform float additive; // 1: adds its light to what lies behind
in vec3 position;
in vec2 uv;
in vec4 color;
out vec4 result;

void main()
{
    vec4 texel = texture(picture, uv);
    float opacity = texel.a * color.a;
    vec3 light = ToLight(texel.rgb / max(texel.a, 0.004)) * color.rgb;
    result = vec4(mix(InFog(light, position), light, additive) * opacity, opacity * (1.0 - additive));
}
#endif
)glsl"
