// The light that falls into a picture of one size, and how it is developed into what a screen shows.
#pragma once

#include "engine/render/gl/program.h"
#include "engine/render/gl/target.h"
#include "engine/render/quality.h"

#include <vector>

namespace engine
{

// The programs that all films share.
struct FilmPrograms
{
    explicit FilmPrograms(const QualityTier& tier);

    gl::Program occlusion, blur, first, shrink, grow, develop, edges;
    gl::VertexArray nothing;

    // Fills the bound target.
    void Fill(const gl::Program& program) const;

private:
    explicit FilmPrograms(const std::string& samples);
};

class Film
{
public:
    Film(int width, int height, const QualityTier& tier);

    // Where the world is drawn.
    const gl::Target& Light() const { return light; }
    bool Fits(int width, int height) const { return fullWidth == width && fullHeight == height; }

    // Darker corners, from the depth of what was drawn so far.
    void LookForOcclusion(const FilmPrograms& programs, const Matrix4& projection);
    GLuint Occlusion() const { return openness[0].Color(); }

    void Develop(const FilmPrograms& programs, const gl::Target& result, float night, bool upsideDown);

private:
    int fullWidth, fullHeight;
    const QualityTier& tier;
    gl::Target light, resolved, openness[2], shown[2];
    std::vector<gl::Target> shine; // each half as large as the one before
};

}
