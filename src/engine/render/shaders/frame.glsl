R"glsl(
// What all shaders of the world share: the camera and the light of the hour. Mirrored by FrameData.
layout(std140) uniform Frame
{
    mat4 viewProjection;
    mat4 fromScreen;      // back from the picture's corners to the world, around the eye
    mat4 shadowPlaces[3]; // world to shadow map, from the nearest cascade to the farthest
    vec4 eye;             // w: seconds
    vec4 forward;         // w: how many cascades there are
    vec4 sun;             // w: night
    vec4 moon;            // w: stars
    vec4 keyWay;          // to the light that casts shadows; w: share of rooms that are lit at night
    vec4 keyLight;        // w: metres to which shadows reach
    vec4 lightAbove;
    vec4 lightBelow;
    vec4 zenith;
    vec4 horizon;
    vec4 glow;
    vec4 cloud;           // w: cloudiness
    vec4 cloudShade;
    vec4 fogLight;        // w: how far it replaces the horizon's colour
    vec4 fog;             // x: 1 / metres to half the view, or 0; y: how wet the ground is; z: 1 where it is polished instead
    vec4 lampGrid;        // x, z of its corner, 1 / size of a cell, cells along a side
    vec4 pictureSize;     // pixels, and 1 / pixels
};

vec3 ToLight(vec3 shown) { return shown * (shown * (shown * 0.305306011 + 0.682171111) + 0.012522878); }

// The sky without clouds and stars.
vec3 SkyLight(vec3 way)
{
    float up = max(way.y, 0.0);
    float low = exp(-up * 4.5);
    float near = max(dot(way, sun.xyz), 0.0);
    float near2 = near * near, near8 = near2 * near2 * near2 * near2;
    vec3 light = mix(zenith.rgb, horizon.rgb, low);
    return light + glow.rgb * (near8 * (0.12 + 0.30 * low) + near8 * near8 * near8 * 0.25);
}

// How much of something comes through the haze.
float ClearAt(float far)
{
    float part = far * fog.x;
    return exp2(-part * sqrt(part));
}

vec3 InFog(vec3 light, vec3 position)
{
    vec3 way = position - eye.xyz;
    float far = length(way), clear = ClearAt(far);
    float up = max(way.y / max(far, 0.01), 0.0);
    up *= ClearAt(12.0 / max(up, 0.05)); // as the sky has it, or hills would stand out in thick fog
    vec3 haze = mix(SkyLight(normalize(vec3(way.x, (up + 0.01) * far, way.z))), fogLight.rgb, fogLight.w);
    return mix(haze, light, clear);
}
)glsl"
