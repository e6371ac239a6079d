// A particle system: smoke, sparks, dust, confetti, rain. Many small pictures are born, fly and fade. They leave along
// the object's forward axis.
//
//     { "type": "ParticleEmitter", "rate": 20, "life": [1, 2], "speed": 1.5, "spread": 25, "size": [0.3, 0.5],
//       "sizes": [1, 3], "colors": ["#ffffff80", "#ffffff00"] }
#pragma once

#include "engine/core/random.h"
#include "engine/render/effect.h"

namespace engine
{

// A number by chance; authors write one number or two.
struct Between
{
    float low, high;
    Between(float both = 0) : low(both), high(both) {}
    Between(float low, float high) : low(low), high(high) {}
};

struct Burst
{
    float time = 0; // seconds since the round began
    int count = 10;
};

struct Particle
{
    Vector3 position, velocity; // in the object's own space where the emitter is local
    float age = 0, life = 1;    // seconds; it is gone once it is as old as that
    float size = 1;             // metres
    float angle = 0, turn = 0;  // degrees, and degrees a second
    Color color;
};

class ParticleEmitter : public Effect
{
    COMPONENT(ParticleEmitter)

public:
    // How many, and when.
    bool playOnEnable = true;
    bool emits = true; // off: those that fly go on, no new ones come
    float rate = 10;   // a second
    std::vector<Burst> bursts;
    float duration = 5; // seconds of a round
    bool loop = true;
    bool warm = false;     // begins as if it had played for a round
    bool realTime = false; // goes on while the game stands still
    int most = 1000;       // at a time

    // How each begins.
    Vector3 area{0};  // metres; the box in which they are born, around the object
    float spread = 0; // degrees, the whole cone in which they leave; 360: every way
    Between life = 1, speed = 1, size = 0.2f, angle = 0, turn = 0;
    std::vector<Color> paints; // one of them by chance; none: white

    // How it goes on.
    bool local = false;        // they move with the object
    float gravity = 0;         // 1: fall like a stone; below 0: rise
    float drag = 0;            // share of the speed that air takes in a second
    std::vector<Color> colors; // over a life
    std::vector<float> sizes;  // shares of the size, over a life
    float stretch = 0;         // seconds of its flight that a particle is long, as a drop of rain
    bool tumbles = false;      // shows its edge and its back while it turns, as paper does
    bool square = false;       // without a texture: a scrap of paper instead of a soft dot

    void Play();
    void Stop(); // those that fly go on
    void Clear() { particles.clear(); }
    void Emit(int count);
    void SetEmits(bool on) { emits = on; }
    void SetRate(float value) { rate = value; }

    bool IsPlaying() const { return playing; }
    // Whether it, or one below it, plays or has particles left.
    bool IsAlive() const;
    std::vector<Particle>& Particles() { return particles; }

    // The corners of a particle's picture, seen against these axes.
    std::array<Vector3, 4> Corners(const Particle& particle, Vector3 right, Vector3 up) const;
    Color ColorOf(const Particle& particle) const;

    bool onCanvas = false; // a ParticleImage shows them

    std::optional<Bounds> Extent() const override;
    void Draw(Billboards& billboards, const CameraView& view) const override;
    Texture* Picture() const override;

protected:
    void OnEnable() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    void Step(float seconds);
    void Fly(float seconds);
    void PlayOn(float seconds);
    // `back`: seconds ago.
    void Add(float back);
    float Chance(Between range);

    std::vector<Particle> particles; // the oldest first
    bool playing = false;
    float clock = 0; // seconds of the round
    float due = 0;   // the part of a particle that is still to come
    Vector3 place, placeBefore;
    random::Stream dice{0}; // its own, so that what can be seen does not change what happens
};

}
