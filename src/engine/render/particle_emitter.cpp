/*
 * Bears particles, moves them and makes a quad of each for the camera. Each late frame takes a
 * Step: Fly ages and moves those that are there, then PlayOn runs the clock of the round and bears
 * new ones through Add. Drawing and Extent only read the list. Positions and velocities are in the
 * object's space where the emitter is local and otherwise in the world, so the methods that move,
 * place or measure particles must heed that flag.
 */
#include "engine/render/particle_emitter.h"

#include "engine/core/time.h"
#include "engine/render/billboards.h"
#include "engine/render/visibility.h"

#include <nlohmann/json.hpp>

namespace engine
{

template <>
struct FieldTraits<Between> : detail::PlainCopy<Between>
{
    static void Read(FieldReader& reader, Between& value)
    {
        // One number sets both ends. Two are written from the address of low onwards, so high must
        // stay right behind it in Between.
        if (reader.Value().is_number())
            value = reader.Value().get<float>();
        else
            detail::ReadNumbers(reader, &value.low, 2);
    }
};

SCENE_FIELDS(Burst, time, count)
SCENE_FIELDS(ParticleEmitter, playOnEnable, emits, rate, bursts, duration, loop, warm, realTime, most, area, spread,
             life, speed, size, angle, turn, paints, local, gravity, drag, colors, sizes, stretch, tumbles, square)
SCENE_OPERATIONS(ParticleEmitter, Play, Stop, Clear, Emit, SetEmits, SetRate)

void ParticleEmitter::OnEnable()
{
    Effect::OnEnable();
    // Each enabling takes the next number, so that emitters do not all begin with the same one.
    static uint32_t made = 0;
    dice = random::Stream(++made);
    // Both are set, and before Play: otherwise the first births would be strewn from a stale place
    // to here.
    place = placeBefore = Owner().Position();
    if (playOnEnable) Play();
}

void ParticleEmitter::OnDisable()
{
    Effect::OnDisable();
    playing = false;
    particles.clear();
}

void ParticleEmitter::Play()
{
    // A call while it plays does not disturb the round.
    if (!playing) clock = due = 0;
    playing = true;
    if (!warm || !particles.empty()) return;
    constexpr float Part = 0.1f; // seconds
    // Small steps let those born on the way fly, age and go. A duration of 5 takes about 50 of
    // them.
    for (float passed = 0; passed < duration; passed += Part) Step(Part);
}

void ParticleEmitter::Stop() { playing = false; }

void ParticleEmitter::Emit(int count)
{
    for (int i = 0; i < count; ++i) Add(0);
}

bool ParticleEmitter::IsAlive() const
{
    return std::ranges::any_of(Owner().GetAllInChildren<ParticleEmitter>(),
                               [](const ParticleEmitter* each) { return each->playing || !each->particles.empty(); });
}

void ParticleEmitter::OnLateFrame()
{
    placeBefore = std::exchange(place, Owner().Position());
    Step(realTime ? time::RealDelta() : time::Delta());
}

void ParticleEmitter::Step(float seconds)
{
    if (seconds <= 0) return;
    // Flying comes first, so that those born in this step are not moved by it too; Add sets them
    // on their way itself.
    Fly(seconds);
    PlayOn(seconds);
}

void ParticleEmitter::Fly(float seconds)
{
    Vector3 fall = Up * (-9.81f * gravity * seconds);
    // On a canvas the pull acts along z. In local space it is turned back by the object's
    // rotation, so that it still points down in the world.
    if (onCanvas)
        fall = {0, 0, fall.y};
    else if (local)
        fall = glm::conjugate(Owner().Rotation()) * fall;
    // The share that is left does not depend on the frame rate: a drag of 0.5 leaves 0.5 after a
    // second and 0.71 after half of one, and 0.71 twice is 0.5 again. The lower limit keeps the
    // logarithm finite at a drag of 1.
    const float rest = std::exp(std::log(std::max(1 - drag, 0.001f)) * seconds);
    for (Particle& particle : particles)
    {
        particle.age += seconds;
        particle.velocity = (particle.velocity + fall) * rest;
        particle.position += particle.velocity * seconds;
        particle.angle += particle.turn * seconds;
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
}

void ParticleEmitter::PlayOn(float seconds)
{
    while (playing)
    {
        // A step can reach over the end of a round. With duration 1, clock 0.9 and 0.3 seconds,
        // the first pass plays 0.1 and the second 0.2 of the next round, if it loops. The least
        // length keeps a duration of 0 from looping without end.
        const float round = std::max(duration, 0.01f), part = std::min(seconds, round - clock);
        const bool isOver = seconds >= round - clock;
        seconds -= part;
        if (emits)
        {
            // The start counts and the end does not, so a burst goes off once: from clock 0.25
            // with a part of 0.25, one at 0.5 waits for the next part.
            for (const Burst& burst : bursts)
                if (burst.time >= clock && burst.time < clock + part) Emit(burst.count);
            // At rate 10, a part of 0.25 takes due from 0 to 2.5: two are born, 0.15 and 0.05
            // seconds before the end of the part, and 0.5 is carried on. Seconds still to be
            // played after this part are added to how long ago that was.
            for (due += rate * part; due >= 1; --due) Add(seconds + std::min((due - 1) / rate, part));
        }
        clock = isOver ? 0 : clock + part;
        if (!isOver) return;
        playing = loop;
    }
}

float ParticleEmitter::Chance(Between range)
{
    return range.low == range.high ? range.low : dice.Float(range.low, range.high);
}

void ParticleEmitter::Add(float back)
{
    // Births over the limit are dropped and not made up for later, since PlayOn counts them off
    // all the same.
    if (static_cast<int>(particles.size()) >= most) return;
    const Between side(-0.5f, 0.5f);
    Particle made;
    made.position = Vector3(Chance(side), Chance(side), Chance(side)) * area;
    // Evenly over the cone's part of a ball.
    const float forward = Chance({std::cos(glm::radians(std::min(spread, 360.0f) / 2)), 1});
    // Forward is the cosine of the angle to the axis: a spread of 60 draws from 0.87 to 1, one of
    // 360 from -1 to 1. Equal steps of it cover equal areas of a ball. Aside completes the unit
    // length, kept from going below 0 by rounding.
    const float around = Chance({0, glm::two_pi<float>()}), aside = std::sqrt(std::max(1 - forward * forward, 0.0f));
    made.velocity = Vector3(std::cos(around) * aside, std::sin(around) * aside, forward) * Chance(speed);
    if (!local)
    {
        const Quaternion turned = Owner().Rotation();
        // On the way that the object went in this frame.
        const float frame = realTime ? time::RealDelta() : time::Delta();
        // A birth just now is at the present place, one a whole frame ago at the one before.
        // Without time passed there is nothing to divide by.
        const Vector3 from = frame > 0 ? Lerp(place, placeBefore, back / frame) : place;
        made.velocity = turned * made.velocity;
        made.position = from + turned * made.position + made.velocity * back;
    }
    made.life = Chance(life);
    made.size = Chance(size);
    made.angle = Chance(angle);
    made.turn = Chance(turn);
    if (!paints.empty()) made.color = dice.Pick(paints);
    particles.push_back(made);
}

Color ParticleEmitter::ColorOf(const Particle& particle) const
{
    return color * particle.color * Along(colors, particle.age / particle.life, Color());
}

std::array<Vector3, 4> ParticleEmitter::Corners(const Particle& particle, Vector3 right, Vector3 up) const
{
    const float half = particle.size * Along(sizes, particle.age / particle.life, 1.0f) / 2;
    const float turned = glm::radians(particle.angle);
    Vector3 x = right * std::cos(turned) + up * std::sin(turned), y = up * std::cos(turned) - right * std::sin(turned);
    // The cosine passes 0 at an angle of about 53 degrees, where the picture is seen edge on, and
    // below 0 it is turned over.
    if (tumbles) y *= std::cos(turned * 1.7f);
    x *= half;
    y *= half;
    // Replaces both axes from above, so angle and tumbling have no effect on a stretched particle
    // in flight.
    if (const float speed = glm::length(particle.velocity); stretch > 0 && speed > 0)
    {
        // Along the flight as it is seen from here.
        const Vector3 flight = local && !onCanvas ? Owner().Rotation() * particle.velocity : particle.velocity;
        const Vector3 seen = right * glm::dot(flight, right) + up * glm::dot(flight, up);
        const Vector3 way = seen == Vector3(0) ? up : Normalized(seen);
        // A size of 0.1 at speed 8 across the view, with a stretch of 0.05, gives a length of 0.1
        // + 0.4 = 0.5 metres. One that flies straight at the eye has no way to be seen and stands
        // along up.
        y = way * half + seen * (stretch / 2);
        x = glm::cross(Normalized(glm::cross(right, up)), way) * half;
    }
    const Vector3 middle = local && !onCanvas ? Owner().ToWorld(particle.position) : particle.position;
    return {middle - x - y, middle + x - y, middle + x + y, middle - x + y};
}

// Reads as (texture or square): a square without a texture gets no soft dot.
Texture* ParticleEmitter::Picture() const { return texture || square ? texture.Get() : &SoftDot(); }

std::optional<Bounds> ParticleEmitter::Extent() const
{
    if (particles.empty() || onCanvas) return std::nullopt;
    Vector3 low(std::numeric_limits<float>::max()), high(-low);
    float largest = 0;
    for (const Particle& particle : particles)
    {
        const Vector3 at = local ? Owner().ToWorld(particle.position) : particle.position;
        low = glm::min(low, at);
        high = glm::max(high, at);
        // A margin around the middles. The whole size and not half of it leaves room for the
        // corners of a turned square, which are 0.71 of the size away.
        largest = std::max(largest, particle.size + glm::length(particle.velocity) * stretch);
    }
    const float growth = sizes.empty() ? 1 : std::ranges::max(sizes);
    return Bounds{(low + high) / 2.0f, (high - low) / 2.0f + largest * growth};
}

void ParticleEmitter::Draw(Billboards& billboards, const CameraView& view) const
{
    for (const Particle& particle : particles)
    {
        const auto [a, b, c, d] = Corners(particle, view.Right(), view.Up());
        Color shown = ColorOf(particle);
        // Right before the eye a drop of rain would be as wide as a post.
        shown.a *= InverseLerp(1, 4, glm::distance((a + c) / 2.0f, view.position));
        // Packed after the fade, which leaves half of the alpha at 2.5 metres and nothing at 1.
        const uint32_t packed = PackColor(shown);
        billboards.AddQuad({a, {0, 1}, packed}, {b, {1, 1}, packed}, {c, {1, 0}, packed}, {d, {0, 0}, packed});
    }
}

}
