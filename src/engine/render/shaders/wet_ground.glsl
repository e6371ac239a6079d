R"glsl(
// Wet ground mirrors what stands around: looks for it in the picture that was drawn so far. Surfaces left in its opacity
// how much of themselves still shows.
uniform sampler2D noise;

// How high the water stands: 0 on mere wet ground, 1 in a puddle.
float Puddle(vec2 at)
{
    const float Polished = 0.8; // as smooth as most of a puddle
    if (fog.z > 0.0) return Polished;
    float hollow = texture(noise, at * 0.013).r * 0.65 + texture(noise, at * 0.071).g * 0.35;
    return smoothstep(0.50, 0.60, hollow);
}

#ifdef FRAGMENT
// Rings where drops fall.
vec2 Ripples(vec2 where)
{
    if (fog.z > 0.0) return vec2(0);
    vec2 slope = vec2(0);
    for (int i = 0; i < 3; ++i)
    {
        vec2 place = where * (1.7 + 0.6 * float(i)) + float(i) * 0.37;
        vec2 cell = floor(place);
        float beat = eye.w * 1.3 + fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5);
        vec2 chance = fract(sin(vec2(dot(cell + floor(beat), vec2(127.1, 311.7)), dot(cell - floor(beat), vec2(269.5, 183.3)))) * 43758.5);
        vec2 away = fract(place) - 0.3 - chance * 0.4;
        float age = fract(beat), wide = length(away), ring = wide - age * 0.3;
        slope += away / max(wide, 0.01) * sin(ring * 70.0) * smoothstep(0.07, 0.0, abs(ring)) * (1.0 - age);
    }
    return slope;
}

#ifdef MIRROR
#if SAMPLES > 1
uniform sampler2DMS depths;
ivec2 Size() { return textureSize(depths); }
#else
uniform sampler2D depths;
ivec2 Size() { return textureSize(depths, 0); }
#endif
uniform vec2 terms; // of depth
uniform sampler2D sharp, soft; // the picture, smaller
uniform samplerCube sky;
in vec2 at;
out vec4 result;

float FarAt(vec2 where) // metres along the view
{
    ivec2 size = Size();
    return terms.y / (texelFetch(depths, clamp(ivec2(where * vec2(size)), ivec2(0), size - 1), 0).r - terms.x);
}

void main()
{
    // Around the eye.
    const float Farthest = 400.0;
    vec2 size = vec2(Size()), row = vec2(0, 1) / size;
    vec2 here = (floor(at * size + 0.25) + 0.5) / size; // the middle of a pixel of the larger picture
    float far = FarAt(here);
    // Through a crack between two faces one sees what lies below: the rows beside it tell where they are. Not so at a kerb, behind
    // which the road lies lower.
    float over = FarAt(here + row), under = FarAt(here - row), between = 2.0 / (1.0 / over + 1.0 / under);
    float before = far - under, after = over - far, less = min(before, after);
    bool isKerb = less > 0.0 && max(before, after) > 2.5 * less + 0.15;
    if (far > Farthest) far = min(over, under);
    else if (abs(between - far) < 1.0 && !isKerb) far = between;
    float ownDepth = min(fwidth(far), 1.0); // within a pixel: the ground must not mirror itself
    vec4 ray = fromScreen * vec4(here * 2.0 - 1.0, 1, 1);
    vec3 way = normalize(ray.xyz / ray.w);
    vec3 place = way * (far / dot(way, forward.xyz));
    vec3 normal = normalize(cross(dFdy(place), dFdx(place)));
    if (far > Farthest)
    {
        result = vec4(textureLod(sky, way, 1.5).rgb, 1);
        return;
    }
    normal = abs(normal.y) > 0.985 ? normal * sign(normal.y) : vec3(0, 1, 0); // no street is as steep: it is an edge

    vec2 ground = place.xz + eye.xz;
    float puddle = Puddle(ground), near = 1.0 / (1.0 + far * 0.08);
    vec2 grain = texture(noise, ground * 0.9).rg - 0.5;
    vec2 uneven = grain * mix(0.06, 0.008, puddle) * near + Ripples(ground) * fog.y * 0.22 * near * near;
    vec3 mirrored = reflect(way, normalize(normal + vec3(uneven.x, 0, uneven.y)));
    mirrored.y = max(mirrored.y, 0.01);

    vec3 open = textureLod(sky, mirrored, 1.5).rgb, light = open;
    float step = 0.25 + far * 0.02, along = 0.3 * step * fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    // How much farther from the eye each step leads, and how thick things are, in metres. In a hall they are seen from near by.
    float deeper = 1.2 * abs(dot(mirrored, forward.xyz)) + 0.1, thick = fog.z > 0.0 ? 0.1 : 0.4;
    bool wasBehind = false;
    for (int i = 0; i < 22; ++i)
    {
        along += step;
        vec3 there = place + mirrored * along;
        vec4 shown = viewProjection * vec4(there + eye.xyz, 1);
        vec2 where = shown.xy / shown.w * 0.5 + 0.5;
        if (shown.w <= 0.1) break;
        if (any(greaterThan(abs(where - 0.5), vec2(0.5))))
        {
            // Up to the edge of the picture in smaller steps, or what stands there would end in a ragged border.
            if (step < 0.5) break;
            along -= step;
            step *= 0.3;
            continue;
        }
        vec2 edge = smoothstep(vec2(0.5), vec2(0.4, 0.2), abs(where - 0.5));
        float inside = edge.x * edge.y; // what leaves the picture fades out
        float behind = shown.w - FarAt(where) - ownDepth;
        if (behind > 0.0 && behind < step * deeper + thick)
        {
            // Back to where it went in.
            float low = along - step, high = along;
            for (int k = 0; k < 4; ++k)
            {
                float middle = (low + high) * 0.5;
                vec4 tried = viewProjection * vec4(place + mirrored * middle + eye.xyz, 1);
                where = tried.xy / tried.w * 0.5 + 0.5;
                tried.w > FarAt(where) ? high = middle : low = middle;
            }
            // Rough ground draws everything out downwards, and lamps shine farther than a screen can show.
            float rough = mix(1.0, 0.35, puddle), reach = rough * min(0.35 * along / (far + along), 0.2) * 0.22;
            vec3 sum = vec3(0);
            for (int k = -2; k <= 2; ++k)
            {
                vec2 tap = where + vec2(0, float(k) * reach);
                vec3 one = mix(texture(sharp, tap).rgb, texture(soft, tap).rgb, rough);
                sum += one * (1.0 + 2.5 * smoothstep(0.5, 1.5, max(one.r, max(one.g, one.b)))) * (3.0 - abs(float(k)));
            }
            light = mix(light, sum / 9.0, inside);
            break;
        }
        if (behind > 0.0 && fog.z > 0.0) // below the car that stands in the hall
        {
            light = texture(soft, where).rgb * 0.1;
            break;
        }
        // Behind something of unknown depth: at least not the bright sky. A post or a sign hides it for a few steps only.
        if (behind <= 0.0) light = open;
        else if (wasBehind) light = mix(light, min(light, texture(soft, where).rgb), inside);
        wasBehind = behind > 0.0;
        step *= 1.22;
    }
    result = vec4(light, 1);
}
#endif
#endif
)glsl"
