R"glsl(
// Only how far a surface is: for shadow maps, and before the colours of a picture.
#ifdef VERTEX
uniform mat4 into;
out vec2 uv;

void main()
{
#ifdef CUTOUT
    vec4 area = PictureArea();
    uv = cornerUv * area.zw + area.xy;
#endif
    gl_Position = into * vec4(InWorld(), 1);
}
#endif

#ifdef FRAGMENT
#ifdef CUTOUT
uniform sampler2D picture;
in vec2 uv;
void main()
{
    if (texture(picture, uv).a < 0.5) discard;
}
#else
void main() {}
#endif
#endif
)glsl"
