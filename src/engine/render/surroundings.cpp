/*
 * Draws the surroundings into the six sides of a cube map, as a rule one side for each call of
 * Update, through the caller's draw function. Of two cube maps, `next` is drawn into while Bind
 * offers `shown`; they change places only when all sides and their mipmaps are done, so a
 * half-drawn cube is not seen. Drawing a side leaves another framebuffer and viewport bound, which
 * the caller must set again.
 */
#include "engine/render/surroundings.h"

#include "engine/core/time.h"
#include "engine/render/gl/cube_sides.h"

namespace engine
{

void Surroundings::Make()
{
    buffer = gl::FrameBuffer::Make();
    depth = gl::TextureName::Make();
    glBindTexture(GL_TEXTURE_2D, depth);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT32F, Size, Size, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr);
    for (Picture* picture : {&shown, &next})
    {
        picture->sides = gl::TextureName::Make();
        glBindTexture(GL_TEXTURE_CUBE_MAP, picture->sides);
        for (int i = 0; i < Sides; ++i)
            glTexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + i, 0, GL_RGBA16F, Size, Size, 0, GL_RGBA, GL_FLOAT, nullptr);
        glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    }
}

void Surroundings::Update(Vector3 eye, const Draw& draw)
{
    constexpr float Near = 20; // metres from the last place to the next one
    constexpr int Rest = 240;
    const bool isFirst = buffer == 0;
    if (isFirst) Make();
    --rest;
    const float age = time::SinceSceneLoad();
    // Time that runs backwards, say from 300 to 0.1, means a new scene. A cube begun in the old
    // one is given up, and with rest at 0 the next is due even at the same place.
    if (age < std::exchange(sceneAge, age)) side = Sides, rest = 0; // a garage doesn't reflect the sky of the menu
    if (side == Sides)
    {
        if (glm::distance(eye, shown.place) < Near && rest > 0) return;
        next.place = eye;
        side = 0;
        // This also counts down while the sides are drawn, so at one place a cube begins 240 calls
        // after the last one began.
        rest = Rest;
    }
    do TakeSide(draw); // in a new scene too: six at once would hold up its first picture
    while (isFirst && side < Sides);
    if (side < Sides) return;
    glBindTexture(GL_TEXTURE_CUBE_MAP, next.sides);
    glGenerateMipmap(GL_TEXTURE_CUBE_MAP);
    std::swap(shown, next);
}

void Surroundings::TakeSide(const Draw& draw)
{
    glBindFramebuffer(GL_FRAMEBUFFER, buffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_CUBE_MAP_POSITIVE_X + side, next.sides, 0);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
    glViewport(0, 0, Size, Size);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    const Matrix4 turn(glm::transpose(gl::CubeSides[side]));
    // From the place where the cube was begun, not from the present eye: the sides are taken in
    // different frames and must still meet at their edges. For that they also need 90 degrees and
    // a square picture.
    draw(glm::translate(turn, -next.place), glm::perspective(glm::radians(90.0f), 1.0f, 1.0f, 600.0f));
    ++side;
}

void Surroundings::Bind(int unit) const
{
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_CUBE_MAP, shown.sides);
}

}
