// A picture in high dynamic range, and its post-processing: ambient occlusion, bloom, tone mapping, anti-aliasing.
#pragma once

#include "engine/render/gl/program.h"
#include "engine/render/gl/target.h"
#include "engine/render/quality.h"

#include <vector>

namespace engine
{

// The programs that all pictures share.
struct HdrPrograms
{
    explicit HdrPrograms(const QualityTier& tier);

    gl::Program occlusion, blur, wetGround, first, shrink, grow, toneMapping, antialiasing;
    gl::VertexArray nothing;

    // Fills the bound target.
    void Fill(const gl::Program& program) const;

private:
    explicit HdrPrograms(const std::string& samples);
};

class HdrPicture
{
public:
    HdrPicture(int width, int height, const QualityTier& tier);

    // Where the world is drawn.
    const gl::Target& Light() const { return light; }
    bool Fits(int width, int height) const { return fullWidth == width && fullHeight == height; }

    // Ambient occlusion: darker corners, from the depth of what was drawn so far.
    void FindAmbientOcclusion(const HdrPrograms& programs, const Matrix4& projection);
    GLuint Occlusion() const { return occlusion[0].Color(); }

    // Fills in what wet ground mirrors, once all is drawn that is solid. Sky and noise are bound already.
    void MirrorInWetGround(const HdrPrograms& programs, const Matrix4& projection);

    struct Flip
    {
        bool sideways = false, upsideDown = false;
    };
    void ToneMap(const HdrPrograms& programs, const gl::Target& result, float night, Flip flip);

private:
    GLuint Resolve() const; // with one sample for each pixel

    int fullWidth, fullHeight;
    const QualityTier& tier;
    gl::Target light, resolved, mirrored, occlusion[2], shown[2];
    std::vector<gl::Target> bloom; // each half as large as the one before
};

}
