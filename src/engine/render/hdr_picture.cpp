#include "engine/render/hdr_picture.h"

#include "engine/render/frame_data.h"
#include "engine/render/gl/far_depths.h"
#include "engine/render/shaders.h"
#include "engine/render/surface_programs.h"

namespace engine
{

namespace
{
void BindPicture(int unit, GLuint texture, GLenum kind = GL_TEXTURE_2D)
{
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(kind, texture);
}

GLenum KindOf(const QualityTier& tier) { return tier.samples > 1 ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D; }
}

HdrPrograms::HdrPrograms(const QualityTier& tier) : HdrPrograms("SAMPLES " + std::to_string(tier.samples)) {}

HdrPrograms::HdrPrograms(const std::string& samples)
    : occlusion("ambient occlusion", {shaders::Screen, shaders::AmbientOcclusion}, {samples}),
      blur("blur", {shaders::Screen, shaders::AmbientOcclusion}, {"BLUR"}),
      wetGround("wet ground", {shaders::Frame, shaders::Screen, shaders::WetGround}, {samples, "MIRROR"}),
      first("first bloom", {shaders::Screen, shaders::Bloom}, {"SHRINK", "FIRST"}),
      shrink("bloom", {shaders::Screen, shaders::Bloom}, {"SHRINK"}),
      grow("growing bloom", {shaders::Screen, shaders::Bloom}),
      toneMapping("tone mapping", {shaders::Screen, shaders::ToneMapping}, {samples}),
      antialiasing("anti-aliasing", {shaders::Screen, shaders::Antialiasing}),
      nothing(gl::VertexArray::Make())
{
    toneMapping.SetUnits({{"light", 0}, {"lightSamples", 1}, {"bloom", 2}});
    FrameData::Connect(wetGround);
    wetGround.SetUnits({{"depths", 0},
                        {"sharp", SurfacePrograms::ShadowUnit},
                        {"soft", SurfacePrograms::OcclusionUnit},
                        {"sky", SurfacePrograms::SkyUnit},
                        {"noise", SurfacePrograms::NoiseUnit}});
}

void HdrPrograms::Fill(const gl::Program& program) const
{
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glBindVertexArray(nothing);
    program.Use();
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

HdrPicture::HdrPicture(int width, int height, const QualityTier& tier)
    : fullWidth(width), fullHeight(height), tier(tier)
{
    const auto scaled = [&](int size) { return std::max(1, static_cast<int>(static_cast<float>(size) * tier.scale)); };
    int w = scaled(width), h = scaled(height);
    light = gl::Target(w, h, {.color = GL_RGBA16F, .depth = GL_DEPTH_COMPONENT32F, .samples = tier.samples});
    if (tier.samples > 1) resolved = gl::Target(w, h, {.color = GL_RGBA16F});
    if (tier.smoothEdges)
        for (gl::Target& target : shown) target = gl::Target(w, h, {.color = GL_RGBA8});
    if (tier.occlusion)
        for (gl::Target& target : occlusion) target = gl::Target((w + 1) / 2, (h + 1) / 2, {.color = GL_RG16F});
    for (int step = 0; step < tier.bloomSteps && std::min(w, h) > 4; ++step)
        bloom.emplace_back(w = (w + 1) / 2, h = (h + 1) / 2, gl::TargetFormat{.color = GL_R11F_G11F_B10F});
}

void HdrPicture::FindAmbientOcclusion(const HdrPrograms& programs, const Matrix4& projection)
{
    occlusion[1].Draw();
    BindPicture(0, light.Depth(), KindOf(tier));
    programs.occlusion.Use();
    programs.occlusion.Set("lens", Vector2(1 / projection[0][0], 1 / projection[1][1]));
    programs.occlusion.Set("terms", gl::FarDepths::Terms(projection));
    programs.Fill(programs.occlusion);
    occlusion[0].Draw();
    BindPicture(0, occlusion[1].Color());
    programs.Fill(programs.blur);
}

GLuint HdrPicture::Resolve() const
{
    if (tier.samples <= 1) return light.Color();
    light.CopyTo(resolved);
    return resolved.Color();
}

void HdrPicture::MirrorInWetGround(const HdrPrograms& programs, const Matrix4& projection)
{
    if (bloom.size() < 3) return;
    GLuint from = Resolve();
    for (size_t i = 0; i < 3; ++i)
    {
        bloom[i].Draw();
        BindPicture(0, from);
        programs.Fill(programs.shrink);
        from = bloom[i].Color();
    }
    // Smaller, and blended when it is laid on: soft edges, for a quarter of the search.
    mirrored.Resize(bloom[0].Width(), bloom[0].Height(), {.color = GL_R11F_G11F_B10F});
    mirrored.Draw();
    BindPicture(0, light.Depth(), KindOf(tier));
    BindPicture(SurfacePrograms::ShadowUnit, bloom[0].Color());
    BindPicture(SurfacePrograms::OcclusionUnit, bloom[2].Color());
    programs.wetGround.Use();
    programs.wetGround.Set("terms", gl::FarDepths::Terms(projection));
    programs.Fill(programs.wetGround);

    light.Draw();
    BindPicture(0, mirrored.Color());
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_ONE_MINUS_DST_ALPHA, GL_DST_ALPHA, GL_ONE, GL_ZERO);
    programs.grow.Use();
    programs.grow.Set("strength", 1.0f);
    programs.Fill(programs.grow);
    glDisable(GL_BLEND);
}

void HdrPicture::ToneMap(const HdrPrograms& programs, const gl::Target& result, float night, Flip flip)
{
    const GLuint plain = Resolve();

    for (size_t i = 0; i < bloom.size(); ++i)
    {
        bloom[i].Draw();
        BindPicture(0, i == 0 ? plain : bloom[i - 1].Color());
        programs.Fill(i == 0 ? programs.first : programs.shrink);
    }
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE);
    programs.grow.Use();
    programs.grow.Set("strength", 0.8f);
    for (size_t i = bloom.size(); i-- > 1;)
    {
        bloom[i - 1].Draw();
        BindPicture(0, bloom[i].Color());
        programs.Fill(programs.grow);
    }
    glDisable(GL_BLEND);

    (tier.smoothEdges ? shown[0] : result).Draw();
    BindPicture(1, light.Color(), KindOf(tier));
    BindPicture(0, plain);
    BindPicture(2, bloom.empty() ? 0 : bloom[0].Color());
    programs.toneMapping.Use();
    programs.toneMapping.Set("bloomStrength", bloom.empty() ? 0 : 0.3f);
    programs.toneMapping.Set("night", night);
    programs.toneMapping.Set("flip", Vector2(flip.sideways ? -1 : 1, flip.upsideDown ? -1 : 1));
    programs.Fill(programs.toneMapping);
    if (!tier.smoothEdges) return;
    // A coarser picture is smoothed before it is stretched, which costs less.
    const bool isCoarse = shown[0].Width() < result.Width();
    (isCoarse ? shown[1] : result).Draw();
    BindPicture(0, shown[0].Color());
    programs.Fill(programs.antialiasing);
    if (isCoarse) shown[1].CopyTo(result);
}

}
