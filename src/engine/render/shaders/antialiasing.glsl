R"glsl(
// Anti-aliasing: smooths jagged edges in the finished picture: finds which way an edge runs, and blends along it.
#ifdef FRAGMENT
uniform sampler2D source;
in vec2 at;
out vec4 result;

float Brightness(vec2 where) { return dot(texture(source, where).rgb, vec3(0.3, 0.59, 0.11)); }

void main()
{
    vec2 texel = 1.0 / vec2(textureSize(source, 0));
    vec4 middle = texture(source, at);
    float m = dot(middle.rgb, vec3(0.3, 0.59, 0.11));
    float nw = Brightness(at + vec2(-1, 1) * texel), ne = Brightness(at + texel);
    float sw = Brightness(at - texel), se = Brightness(at + vec2(1, -1) * texel);
    float low = min(m, min(min(nw, ne), min(sw, se))), high = max(m, max(max(nw, ne), max(sw, se)));
    if (high - low < max(0.04, high * 0.11))
    {
        result = middle;
        return;
    }
    vec2 along = vec2((sw + se) - (nw + ne), (nw + sw) - (ne + se));
    float calm = max((nw + ne + sw + se) * 0.03, 0.008);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + calm), -8.0, 8.0) * texel;
    vec3 near = (texture(source, at - along / 6.0).rgb + texture(source, at + along / 6.0).rgb) / 2.0;
    vec3 wide = near / 2.0 + (texture(source, at - along / 2.0).rgb + texture(source, at + along / 2.0).rgb) / 4.0;
    float brightness = dot(wide, vec3(0.3, 0.59, 0.11));
    result = vec4(brightness < low || brightness > high ? near : wide, middle.a);
}
#endif
)glsl"
