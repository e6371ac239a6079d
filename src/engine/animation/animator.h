// Plays the state machine of an AnimatorController on its object and on those below it.
//
// It begins with the first state whenever its object is shown or the animator is switched on; the parameters stay. A state
// that has come to its end leaves what it has moved alone, so that code may move it again.
#pragma once

#include "engine/animation/animator_controller.h"
#include "engine/core/component.h"
#include "engine/core/event.h"

#include <set>

namespace engine
{

class AnimatedField;

class Animator : public Component
{
    COMPONENT(Animator)

public:
    Animator();
    ~Animator() override;

    Ref<AnimatorController> controller; // may be changed at any time
    float speed = 1;                    // 0 holds it
    bool realTime = false;              // goes on while the game stands still
    bool moves = true;                  // off: its states go on, but nothing is seen of them

    Event<std::string> entered, left; // the name of the state

    // Parameters lead from state to state. One that was never set is 0.
    void SetFloat(std::string_view name, float value);
    void SetInteger(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
    void SetTrigger(std::string_view name); // true until a way is taken that asks for it
    float GetFloat(std::string_view name) const;
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }

    // From its beginning, at once.
    void Play(std::string_view state);
    void Rewind(); // plays the first state. The one before is not told that it was left

    // Empty while none is played.
    std::string_view State() const { return state ? std::string_view(state->name) : std::string_view(); }
    bool HasEnded() const { return ended; } // the state has; one that loops never does

private:
    struct Key
    {
        float time;
        Vector4 value;
        Ease ease;
    };
    struct Track
    {
        size_t field;
        std::vector<Key> keys;
    };

    void OnEnable() override { Rewind(); }
    void OnDisable() override;
    void OnFrame() override;

    void Bind();
    void Enter(const AnimatorState& next, float blendTime);
    void Advance(float delta);
    void Notify(float from, float to, bool toEnd);
    void TakeWay();
    void Pose();

    std::map<std::string, float, std::less<>> parameters;
    std::set<std::string, std::less<>> triggers;

    Ref<AnimatorController> bound; // what the following belongs to
    std::vector<AnimatedField> fields;
    std::vector<Vector4> rest, from;        // of the fields: before the animator began, and when the state did
    std::vector<std::vector<Track>> tracks; // by state

    const AnimatorState* state = nullptr;
    int entries = 0;   // tells whether a notice has led to another state
    bool isNew = true; // the state was not reported yet
    bool ended = false;
    bool posed = false;           // as its time wants it
    float elapsed = 0, time = 0;  // seconds since the state was entered, and since it last began
    float blend = 0, blended = 0; // seconds
};

}
