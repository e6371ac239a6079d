R"glsl(
// The surfaces of models, under sun, sky and lamps.
#ifdef VERTEX
out vec3 position;
// Taken inside the triangle: at its edge they would go on beyond it, to colours that are none, which sparkle.
centroid out vec3 normal;
centroid out vec4 color;
centroid out vec3 shine;
centroid out float height; // above the ground that it stands on
out vec2 uv;
flat out vec2 finish; // roughness, metal
#if defined SNOW && defined SHINY
out vec3 onCar;
#endif

void main()
{
    position = InWorld();
    // Also right for models that are stretched or mirrored.
    vec3 x = vec3(row0.x, row1.x, row2.x), y = vec3(row0.y, row1.y, row2.y), z = vec3(row0.z, row1.z, row2.z);
    vec3 yz = cross(y, z);
    normal = (yz * cornerNormal.x + cross(z, x) * cornerNormal.y + cross(x, y) * cornerNormal.z) * sign(dot(x, yz));
    vec4 area = PictureArea(), glow = Glow();
    uv = cornerUv * area.zw + area.xy;
    color = vec4(ToLight(cornerColor.rgb), cornerColor.a);
    shine = glow.rgb * mix(vec3(1), color.rgb, glow.w);
    color *= Tint();
    finish = Finish().xy;
    // The same house stands in many places, and in each of them others are still up.
    if (fract(cornerUv.x + dot(vec2(row0.w, row2.w), vec2(0.137, 0.311))) > Finish().z) shine = vec3(0);
    height = cornerNormal.w > 0.5 ? corner.y : 100.0;
    gl_Position = viewProjection * vec4(position, 1);
#if defined SNOW && defined SHINY
    onCar = corner;
#endif
}
#endif

#ifdef FRAGMENT
uniform sampler2D picture;
uniform sampler2DArrayShadow shadows;
uniform samplerCube sky;
uniform samplerBuffer lamps;      // for each: place and 1 / range squared; light and cone; direction and cone
uniform usamplerBuffer lampCells; // for each cell: the first entry and their number; then the entries
uniform sampler2D occlusion;
in vec3 position;
centroid in vec3 normal;
centroid in vec4 color;
centroid in vec3 shine;
centroid in float height;
in vec2 uv;
flat in vec2 finish;
#if defined SNOW && defined SHINY
in vec3 onCar; // where in its model
#endif
out vec4 result;

#if SHADOW_TAPS > 0
// Each tap blends four texels; together they make a soft, even edge.
float ShadowIn(int cascade, vec3 at)
{
    vec2 texel = 1.0 / vec2(textureSize(shadows, 0).xy);
    float lit = 0.0;
#if SHADOW_TAPS == 1
    return texture(shadows, vec4(at.xy, cascade, at.z));
#elif SHADOW_TAPS == 4
    for (int i = 0; i < 4; ++i)
        lit += texture(shadows, vec4(at.xy + (vec2(i & 1, i >> 1) * 1.6 - 0.8) * texel, cascade, at.z));
    return lit / 4.0;
#else
    for (int y = -1; y <= 1; ++y)
        for (int x = -1; x <= 1; ++x)
            lit += texture(shadows, vec4(at.xy + vec2(x, y) * 1.7 * texel, cascade, at.z)) * float((2 - abs(x)) * (2 - abs(y)));
    return lit / 16.0;
#endif
}

float InSun(vec3 n, float facing)
{
    float far = distance(position, eye.xyz);
    float fade = clamp((far / keyLight.w - 0.8) * 5.0, 0.0, 1.0);
    if (fade >= 1.0) return 1.0;
    for (int i = 0; i < int(forward.w); ++i)
    {
        // A little off the surface, so that it does not shade itself.
        float texel = 2.0 / (length(vec3(shadowPlaces[i][0][0], shadowPlaces[i][1][0], shadowPlaces[i][2][0])) * 2.0 *
                             float(textureSize(shadows, 0).x));
        vec3 at = (shadowPlaces[i] * vec4(position + n * texel * (1.0 + 2.0 * (1.0 - facing)), 1)).xyz;
        vec2 edge = abs(at.xy - 0.5);
        // The map reaches farther than the things that were drawn into it.
        float reach = keyLight.w * pow(0.3, forward.w - 1.0 - float(i));
        if (far < reach && max(edge.x, edge.y) < 0.49) return mix(ShadowIn(i, at), 1.0, fade);
    }
    return 1.0;
}
#endif

float MostOf(vec3 light) { return max(light.r, max(light.g, light.b)); }

// How much headlamps give what lies so high above the upper edge of their beam, as a sine. Over it only a shimmer is left, for
// signs; the road right before the bumper gets no more than the one ahead.
float InFlatBeam(float high)
{
    float low = min(high, 0.0);
    return mix(1.0, 0.02, smoothstep(-0.01, 0.15, high)) / (1.0 + 60.0 * low * low);
}

struct Finish
{
    vec3 n, toEye, mirror;
    float sharpness;
};

// A highlight, as bright as the light itself on a polished surface.
float Highlight(Finish f, vec3 way)
{
    float hit = max(dot(f.n, normalize(way + f.toEye)), 0.0);
    return pow(hit, f.sharpness) * (f.sharpness + 8.0) * 0.04;
}

void main()
{
    vec4 surface = clamp(color, 0.0, 1.0); // where a triangle is thinner than a dot, it can be far off
#ifdef PICTURE
    vec4 texel = texture(picture, uv);
#ifdef CUTOUT
    if (texel.a < 0.5) discard;
#endif
    surface.rgb *= ToLight(texel.rgb / max(texel.a, 0.004));
    surface.a *= texel.a;
#endif

    Finish f;
    f.n = normalize(gl_FrontFacing ? normal : -normal);
    // Walls and posts get darker towards their foot.
    surface.rgb *= 1.0 - 0.45 * exp2(-5.0 * max(height, 0.0)) * (1.0 - max(f.n.y, 0.0));
    f.toEye = normalize(eye.xyz - position);
#ifdef PICTURE
    if (finish.x > 0.88 && finish.x < 0.92) // asphalt: bleached in places, and dirty in others
    {
        float broad = texture(noise, position.xz * 0.0093).r, fine = texture(noise, position.xz * 0.043).g;
        surface.rgb *= 0.80 + 0.44 * smoothstep(0.30, 0.70, broad * 0.6 + fine * 0.4);
    }
#endif
#ifdef WET
    // Rain lies on roads and squares. Lawns swallow it, and from what is steep it runs off.
    // What is right before the eye is inside the car.
    float away = distance(position, eye.xyz);
    float wet = finish.x > 0.95 ? 0.0 : fog.y * smoothstep(0.75, 0.95, f.n.y) * smoothstep(2.5, 4.0, away);
    float puddle = Puddle(position.xz);
    surface.rgb *= 1.0 - wet * mix(0.38, 0.55, puddle);
    float slant = 1.0 - max(dot(f.n, f.toEye), 0.0);
#ifdef MIRRORS // weak devices do without
    const float RingsEnd = 22.0; // metres
    float ringsNear = wet * (1.0 - away / RingsEnd);
    if (ringsNear > 0.0) surface.rgb *= 1.0 + dot(Ripples(position.xz), vec2(0.6, -0.8)) * ringsNear;
#endif
    float mirrors = wet * mix(0.55, 0.95, puddle) * (0.05 + 0.95 * slant * slant * slant * slant);
#endif
    float polish = 1.0;
#if defined SNOW && defined SHINY
    // On the roofs of cars: their bonnets are warm, and their drivers have cleaned the panes.
    const vec2 Paint = vec2(0.3, 0.0);
    float lies = distance(finish, Paint) > 0.01 ? 0.0 :
        smoothstep(0.68, 0.80, f.n.y - 0.15 * texture(noise, onCar.xz * 0.4).r) * smoothstep(1.02, 1.14, onCar.y) *
        smoothstep(2.5, 4.0, distance(position, eye.xyz));
    surface.rgb = mix(surface.rgb, vec3(0.80, 0.86, 0.95), lies);
    polish -= lies;
#elif defined SNOW
    // Tyres and what lies under a roof have none, and cars have driven most of it off the streets.
    const float Leaf = 0.86, Street = 0.92, Bare = 0.97; // up to this roughness
    float drift = texture(noise, position.xz * 0.031).r * 0.6 + texture(noise, position.xz * 0.17).g * 0.4;
    float lies = smoothstep(0.35, 0.75, f.n.y + (drift - 0.5) * 0.5) * smoothstep(2.5, 4.0, distance(position, eye.xyz));
    if (finish.x > Leaf && finish.x < 0.88) // frost has taken their colour
    {
        surface.rgb = mix(surface.rgb, vec3(0.9, 1.0, 1.15) * dot(surface.rgb, vec3(0.3, 0.6, 0.1)), 0.7);
        // Woods on the hills are seen as a whole: white on top they would be lost in the fields, and their sides float there.
        lies = smoothstep(-0.4, 0.6, f.n.y + (drift - 0.5) * 1.5) * (1.0 - 0.5 * smoothstep(100.0, 300.0, distance(position, eye.xyz)));
    }
    else if (finish.x > 0.88 && finish.x < Street)
        lies *= 0.10 + 0.42 * smoothstep(0.48, 0.64, drift * 0.6 + texture(noise, position.xz * 0.6).r * 0.4); // slush
    else if (finish.x < Street && f.n.y > 0.97) // people walk there
        lies *= 0.6 + 0.4 * smoothstep(0.42, 0.56, drift);
    else if (finish.x > Street && finish.x < Bare)
        lies = 0.0;
    surface.rgb = mix(surface.rgb, vec3(0.80, 0.86, 0.95), lies);
#endif
    f.mirror = mix(vec3(0.06), surface.rgb, finish.y) * polish;
    f.sharpness = exp2(10.0 * (1.0 - finish.x) + 1.0);
    vec3 matte = surface.rgb * (1.0 - finish.y);

    // The whole sky, brighter towards the sun's side.
    vec3 around = mix(lightBelow.rgb, lightAbove.rgb, f.n.y * 0.5 + 0.5) + glow.rgb * 0.06 * max(dot(f.n, sun.xyz), 0.0);
    float open = 1.0;
#ifdef OCCLUSION
    open = texture(occlusion, gl_FragCoord.xy * pictureSize.zw).r;
#endif
#if defined PICTURE && !defined SHINY
    const float Sign = 0.75; // their foil collects what light there is
    if (abs(finish.x - Sign) < 0.01) around *= 1.0 + 2.0 * sun.w;
#endif
    vec3 light = matte * around * open;

    float facing = dot(f.n, keyWay.xyz);
    if (facing > 0.0)
    {
        float lit = 1.0;
#if SHADOW_TAPS > 0
        lit = InSun(f.n, facing);
#endif
        light += matte * keyLight.rgb * facing * lit;
#ifdef SHINY
        light += f.mirror * keyLight.rgb * Highlight(f, keyWay.xyz) * facing * lit;
#endif
    }

#ifdef LAMPS
    vec2 cell = floor((position.xz - lampGrid.xy) * lampGrid.z);
    if (all(greaterThanEqual(cell, vec2(0))) && all(lessThan(cell, vec2(lampGrid.w))))
    {
        uint list = texelFetch(lampCells, int(cell.y * lampGrid.w + cell.x)).r;
        int first = int(list >> 8u), count = int(list & 255u);
        vec3 lamplight = vec3(0);
        for (int i = 0; i < count; ++i)
        {
            int lamp = int(texelFetch(lampCells, first + i).r) * 3;
            vec4 place = texelFetch(lamps, lamp);
            vec3 way = place.xyz - position;
            float near = dot(way, way) * place.w; // 1 at the end of its range
            if (near >= 1.0) continue;
            way = normalize(way);
            vec4 lampLight = texelFetch(lamps, lamp + 1), cone = texelFetch(lamps, lamp + 2);
            float strength = (1.0 - near * near) * (1.0 - near * near) / (1.0 + 12.0 * near);
            float ahead = -dot(way, cone.xyz), inBeam = ahead * abs(cone.w) + lampLight.w;
            inBeam = cone.w < 0.0 ? max(0.7 * inBeam + 0.3, 0.0) : smoothstep(0.0, 1.0, inBeam);
            inBeam *= inBeam; // no edge on walls and roads, however bright the lamp
            strength *= inBeam * (cone.w < 0.0 ? inBeam * InFlatBeam(-way.y - cone.y * ahead) : 1.0);
            float toLamp = dot(f.n, way);
            lamplight += lampLight.rgb * strength * max(toLamp * 0.85 + 0.15, 0.0);
#ifdef SHINY
            if (toLamp > 0.0)
            {
                // The back of a bus in the headlamps is no lamp itself.
                vec3 glint = f.mirror * lampLight.rgb * strength * Highlight(f, way) * toLamp;
                light += glint / (1.0 + 1.5 * MostOf(glint));
            }
#elif defined WET
            // Drawn out towards the eye.
            vec3 between = normalize(way + f.toEye);
            light += lampLight.rgb * strength * wet * (1.0 - fog.z) * pow(max(between.y, 0.0), mix(60.0, 300.0, puddle)) * 0.5;
#endif
        }
        // What is right before the eye is inside the car, whose roof keeps off the lamps of the street. In a hall
        // one looks at it from near by.
        if (fog.z <= 0.0) lamplight *= mix(0.4, 1.0, smoothstep(1.5, 2.5, distance(position, eye.xyz)));
        // The eye gets used to bright light: a wall right before the headlamps keeps its colour, and the road beyond shows.
        const float Used = 0.4;
        // There is little green in lamplight, or trees and lawns would glow in the dark.
        vec3 inLamplight = matte;
        inLamplight.g -= 0.8 * max(matte.g - 1.2 * max(matte.r, matte.b), 0.0);
        vec3 added = inLamplight * lamplight * ((1.0 + Used) / (1.0 + Used * MostOf(lamplight)));
        // What is white or lies in the sun anyway isn't blinded by them: a red ring stays red, and the figures in it black.
        float over = MostOf(added) / max(1.0 - MostOf(light), 0.1);
        over *= over;
        light += added * inversesqrt(sqrt(1.0 + over * over));
    }
#endif

#ifdef SHINY
    float grazing = 1.0 - max(dot(f.n, f.toEye), 0.0);
    vec3 facet = f.n;
    const float Water = 0.07; // nothing else is as smooth and lies flat
    if (finish.x < Water && f.n.y > 0.98)
    {
        float far = distance(position, eye.xyz), coarse = log2(1.0 + far * 0.1);
        vec2 waves = textureLod(noise, position.xz * 0.11 + eye.w * 0.012, coarse).rg +
                     textureLod(noise, position.zx * 0.27 - eye.w * 0.02, coarse).rg - 1.0;
        facet = normalize(f.n + vec3(waves.x, 0, waves.y) * 0.15 / (1.0 + far * 0.01));
    }
    vec3 mirrored = reflect(-f.toEye, facet);
    vec3 reflected = textureLod(sky, mirrored, finish.x * 4.0).rgb;
    // Below lies the road in the shadow of the thing itself, whatever colour the ground had where the picture was taken.
    vec3 road = vec3(dot(reflected, vec3(0.12, 0.24, 0.04)));
    reflected = mix(road, reflected, smoothstep(-0.3, 0.05, mirrored.y));
    float share = grazing * grazing * grazing * grazing * (1.0 - finish.x) * polish;
    vec3 strength = f.mirror + (1.0 - f.mirror) * share;
    light = mix(light, reflected * open, strength);
    surface.a = max(surface.a, share * 0.6);
#endif
    light += shine;
#ifdef WET
#ifdef MIRRORS
    surface.a = 1.0 - mirrors * ClearAt(away); // the rest comes later
#else
    light = mix(light, textureLod(sky, reflect(-f.toEye, f.n), 2.0).rgb, mirrors * (1.0 - fog.z)); // in a hall there is no sky
#endif
#endif
    result = vec4(InFog(light, position), surface.a);
}
#endif
)glsl"
