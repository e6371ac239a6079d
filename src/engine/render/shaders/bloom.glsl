R"glsl(
// Bloom, the shine around bright things: the picture gets smaller step by step, and the steps are blurred together again.
#ifdef FRAGMENT
uniform sampler2D source;
uniform float strength;
in vec2 at;
out vec4 result;

vec3 From(vec2 offset) { return texture(source, at + offset / vec2(textureSize(source, 0))).rgb; }

void main()
{
#ifdef SHRINK
    vec3 light = From(vec2(0)) * 0.25;
    for (int i = 0; i < 4; ++i)
    {
        vec2 side = vec2((i & 1) * 2 - 1, (i >> 1) * 2 - 1);
        light += From(side) * 0.125 + From(side * 2.0) * 0.0625;
    }
#ifdef FIRST
    // Only what shines; a single hot pixel must not flicker.
    float most = max(light.r, max(light.g, light.b));
    light *= max(most - 1.1, 0.0) / max(most, 0.001) / (1.0 + most * 0.15);
#endif
    result = vec4(light, 1);
#else
    vec3 light = From(vec2(0)) * 4.0;
    for (int i = 0; i < 4; ++i)
    {
        light += From(vec2((i & 1) * 2 - 1, (i >> 1) * 2 - 1));
        light += From(i < 2 ? vec2(i * 2 - 1, 0) : vec2(0, i * 2 - 5)) * 2.0;
    }
    result = vec4(light / 16.0 * strength, 1);
#endif
}
#endif
)glsl"
