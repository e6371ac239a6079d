/*
 * Packs what the world's shaders share into one uniform block at binding point 0, where Connect
 * attaches a program and Send puts the newest values.
 */
#include "engine/render/frame_data.h"

namespace engine
{

// Some fourth components carry single numbers. Fog is 1 over its distance, so 100 gives 0.01, and
// 0 means none.
FrameData::Air::Air(const Atmosphere& from)
    : sun(from.sun, from.night),
      moon(from.moon, from.stars),
      keyWay(from.keyWay, from.awake),
      keyLight(from.key, 0),
      lightAbove(from.above, 0),
      lightBelow(from.below, 0),
      zenith(from.zenith, 0),
      horizon(from.horizon, 0),
      glow(from.glow, 0),
      cloud(from.cloud, from.cloudiness),
      cloudShade(from.cloudShade, 0),
      fogLight(from.fogLight),
      fog(from.fog ? 1 / from.fogDistance : 0, 0, 0, 0)
{
}

void FrameData::Connect(const gl::Program& program) { program.ConnectBlock("Frame", 0); }

void FrameData::Send(gl::Buffer& buffer) const
{
    if (buffer == 0) buffer = gl::Buffer::Make();
    glBindBuffer(GL_UNIFORM_BUFFER, buffer);
    // Copied byte for byte, so the order of the members counts.
    glBufferData(GL_UNIFORM_BUFFER, sizeof *this, this, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer);
}

}
