R"glsl(
// Ambient occlusion: corners and gaps get less light from the sky: looks around each pixel for what stands in the way.
#ifdef FRAGMENT
in vec2 at;
out vec4 result; // how open it is; distance from the camera

#ifdef BLUR
uniform sampler2D source;

void main()
{
    vec2 texel = 1.0 / vec2(textureSize(source, 0));
    vec2 middle = texture(source, at).rg;
    vec2 sum = vec2(0);
    for (int i = 0; i < 16; ++i)
    {
        vec2 other = texture(source, at + (vec2(i & 3, i >> 2) - 1.5) * texel).rg;
        sum += vec2(other.r, 1) * max(0.001, 1.0 - abs(other.g - middle.g) * 4.0 / (1.0 + middle.g * 0.1));
    }
    result = vec4(sum.x / sum.y, middle.g, 0, 1);
}
#else
#if SAMPLES > 1
uniform sampler2DMS depths;
float DepthAt(ivec2 texel) { return texelFetch(depths, texel, 0).r; }
ivec2 Size() { return textureSize(depths); }
#else
uniform sampler2D depths;
float DepthAt(ivec2 texel) { return texelFetch(depths, texel, 0).r; }
ivec2 Size() { return textureSize(depths, 0); }
#endif
uniform vec2 lens;  // half the width and height of the view at a distance of 1
uniform vec2 terms; // of depth

vec3 PlaceAt(vec2 where)
{
    ivec2 size = Size();
    float far = terms.y / (DepthAt(clamp(ivec2(where * vec2(size)), ivec2(0), size - 1)) - terms.x);
    return vec3((where * 2.0 - 1.0) * lens * far, far);
}

void main()
{
    vec3 middle = PlaceAt(at);
    float radius = min(1.1, 0.35 * middle.z); // metres; less inside a car: the wheel would smudge the dashboard
    vec3 normal = normalize(cross(dFdy(middle), dFdx(middle)));
    float turn = 6.2831853 * fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    vec2 reach = min(radius / (middle.z * lens * 2.0), vec2(0.12));
    float hidden = 0.0;
    const int Looks = 9;
    for (int i = 0; i < Looks; ++i)
    {
        float away = (float(i) + 0.5) / float(Looks), angle = turn + float(i) * 2.4;
        vec3 way = PlaceAt(at + vec2(cos(angle), sin(angle)) * reach * away) - middle;
        float near = dot(way, way);
        hidden += max(0.0, dot(way, normal) - 0.012 * middle.z - 0.02) / (near + 0.06) * max(0.0, 1.0 - near / (radius * radius));
    }
    result = vec4(clamp(1.0 - hidden * 1.5 / float(Looks), 0.0, 1.0), middle.z, 0, 1);
}
#endif
#endif
)glsl"
