R"glsl(
// The sky behind everything, and into a cube for reflections.
#ifdef VERTEX
#ifdef CUBE
uniform mat3 side;
#endif
out vec3 ray;

void main()
{
    vec2 at = vec2(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1);
#ifdef CUBE
    ray = side * vec3(at, 1);
#else
    ray = (fromScreen * vec4(at, 1, 1)).xyz;
#endif
    gl_Position = vec4(at, 0, 1);
}
#endif

#ifdef FRAGMENT
uniform sampler2D noise;
in vec3 ray;
out vec4 result;

float CloudAt(vec2 at)
{
    float body = texture(noise, at).r * 0.72 + texture(noise, at * 3.7 + 0.3).g * 0.28;
    return smoothstep(0.0, 0.2, body - mix(0.61, 0.29, cloud.w));
}

// Light, and how much of what lies behind it hides.
vec4 Clouds(vec3 way)
{
    if (way.y < 0.01 || cloud.w <= 0.0) return vec4(0);
    vec2 at = way.xz / (way.y + 0.16) * 0.085 + eye.w * vec2(0.0004, 0.00015);
    float thick = CloudAt(at);
    if (thick <= 0.0) return vec4(0);
    vec2 toSun = sun.xz / (abs(sun.y) + 0.35) * 0.012;
    float shade = CloudAt(at + toSun) * 0.55 + CloudAt(at + toSun * 2.5) * 0.45;
    float near = max(dot(way, sun.xyz), 0.0);
    vec3 light = mix(cloud.rgb, cloudShade.rgb, shade * 0.85) + glow.rgb * pow(near, 12.0) * (1.0 - thick * 0.7);
    float low = smoothstep(0.01, 0.22, way.y);
    return vec4(mix(horizon.rgb, light, low), thick * low * 0.95);
}

// White heaps above the horizon, with an even base: what one sees of the sky over a road.
vec4 Heaps(vec3 way)
{
    const float Base = 0.035, Top = 0.34;
    float height = way.y / length(way.xz);
    if (height < Base || height > Top || cloud.w <= 0.0) return vec4(0);
    float round = atan(way.z, way.x) / 6.2831853 + eye.w * 0.00002;
    vec2 at = vec2(round * 4.0, height * 0.9);
    float body = textureLod(noise, at, 0.0).r * 0.6 + textureLod(noise, at * vec2(4.0, 3.6) + 0.4, 0.0).g * 0.27 +
                 textureLod(noise, at * vec2(11.0, 10.0), 0.0).r * 0.13;
    float above = (height - Base) / (Top - Base);
    float thick = smoothstep(0.0, 0.045, body - mix(0.56, 0.36, cloud.w) - above * 0.36) * smoothstep(0.0, 0.03, above);
    float lit = smoothstep(0.0, 0.22, above + (body - 0.5) * 0.5);
    vec3 light = mix(cloudShade.rgb, cloud.rgb, 0.35 + 0.65 * lit) + glow.rgb * pow(max(dot(way, sun.xyz), 0.0), 12.0) * 0.5;
    float clear = 1.0 - smoothstep(0.6, 0.9, cloud.w); // under a closed cover there are none
    return vec4(mix(horizon.rgb, light, 0.45 + 0.4 * above), thick * clear * 0.9);
}

#ifndef CUBE
float Stars(vec3 way)
{
    // Cells on a cube around the eye; each holds one star at most.
    vec3 far = abs(way);
    vec2 at = far.x > far.y && far.x > far.z ? way.yz / way.x : far.y > far.z ? way.xz / way.y : way.xy / way.z;
    vec2 cell = floor(at * 90.0);
    vec3 chance = fract(sin(vec3(dot(cell, vec2(127.1, 311.7)), dot(cell, vec2(269.5, 183.3)), dot(cell, vec2(419.2, 371.9)))) * 43758.5);
    float size = chance.z * chance.z * chance.z * chance.z;
    float away = length(fract(at * 90.0) - 0.25 - chance.xy * 0.5);
    return chance.x * chance.y > 0.04 ? 0.0 : smoothstep(0.07 + 0.11 * size, 0.0, away) * (0.1 + 1.7 * size);
}
#endif

void main()
{
    vec3 way = normalize(ray);
    vec3 light = SkyLight(way);
#ifdef CUBE
    // What stands and lies around, roughly: a dark edge makes a surface look polished.
    vec3 ground = lightBelow.rgb * 0.7 + keyLight.rgb * keyWay.y * 0.12;
    light = mix(light, ground, smoothstep(0.10, 0.02, way.y) * 0.9);
#else
    light += Stars(way) * moon.w * smoothstep(0.0, 0.3, way.y);
    float toSun = dot(way, sun.xyz);
    light += glow.rgb * smoothstep(0.99985, 0.99993, toSun) * 16.0;
    float toMoon = dot(way, moon.xyz);
    light += vec3(0.75, 0.82, 1.0) * (smoothstep(0.99960, 0.99972, toMoon) * 0.9 + pow(max(toMoon, 0.0), 600.0) * 0.06) * moon.w;
#endif
    vec4 clouds = Clouds(way), heaps = Heaps(way);
    light = mix(light, clouds.rgb, clouds.a);
    light = mix(light, heaps.rgb, heaps.a);
    if (way.y < 0.05 && fog.x > 0.0) light = mix(light, fogLight.rgb, fogLight.w * smoothstep(0.05, 0.0, way.y));
#ifndef CUBE
    // Fog lies so many metres deep: haze hardly hides the sky, thick fog does.
    float clear = ClearAt(12.0 / max(way.y, 0.05));
    light = mix(mix(SkyLight(vec3(way.x, 0.0, way.z)), fogLight.rgb, fogLight.w), light, clear);
#endif
    result = vec4(light, 1);
}
#endif
)glsl"
