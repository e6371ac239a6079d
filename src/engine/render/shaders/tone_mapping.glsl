R"glsl(
// Tone mapping: from amounts of light to what a screen shows.
#ifdef FRAGMENT
uniform sampler2D light;
#if SAMPLES > 1
uniform sampler2DMS lightSamples;
#endif
uniform sampler2D bloom;
uniform float bloomStrength;
uniform float night;
uniform vec2 flip;
in vec2 at;
out vec4 result;

// Leaves colours as they are and only bends the brightest, which then turn to white instead of garish.
vec3 ToneMapped(vec3 c)
{
    const float Start = 0.74, Fade = 0.1;
    float peak = max(c.r, max(c.g, c.b));
    if (peak < Start) return c;
    float rest = 1.0 - Start;
    float newPeak = 1.0 - rest * rest / (peak + rest - Start);
    c *= newPeak / peak;
    float white = 1.0 - 1.0 / (Fade * (peak - newPeak) + 1.0);
    return mix(c, vec3(newPeak), white);
}

vec3 Shown(vec3 c) { return mix(c * 12.92, 1.055 * pow(c, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c)); }

void main()
{
    vec2 from = (at - 0.5) * flip + 0.5;
#if SAMPLES > 1
    // Each sample is tone-mapped on its own, so that edges against bright things stay smooth.
    vec4 sum = vec4(0);
    ivec2 texel = ivec2(from * vec2(textureSize(lightSamples)));
    vec3 around = texture(bloom, from).rgb * bloomStrength;
    for (int i = 0; i < SAMPLES; ++i)
    {
        vec4 one = texelFetch(lightSamples, texel, i);
        sum += vec4(ToneMapped(one.rgb + around), one.a);
    }
    vec4 c = sum / float(SAMPLES);
#else
    vec4 c = texture(light, from);
    c.rgb = ToneMapped(c.rgb + texture(bloom, from).rgb * bloomStrength);
#endif
    c.rgb = Shown(clamp(c.rgb, 0.0, 1.0));
    // A touch of contrast and colour; dark corners at night.
    float grey = dot(c.rgb, vec3(0.30, 0.55, 0.15));
    c.rgb = mix(vec3(grey), c.rgb, 1.06);
    vec2 off = at - 0.5;
    c.rgb *= 1.0 - dot(off, off) * (0.12 + 0.25 * night);
    // Breaks up the bands of a smooth sky.
    float grain = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    result = vec4(c.rgb + (grain - 0.5) / 255.0, c.a);
}
#endif
)glsl"
