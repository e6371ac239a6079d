// State machines for Animators: states with keyframes, and transitions between them. An asset that many share.
//
//     { "type": "AnimatorController", "states": [
//         { "name": "Hidden", "tracks": { "Panel/Box.position": [[0, [0, -300]]] },
//           "next": [ { "to": "Shown", "when": "Up" } ] },
//         { "name": "Shown", "tracks": { "Panel/Box.position": [[0, [0, -300]], [0.4, [0, 0], "Back"]] },
//           "notices": [ { "at": 0.4, "target": "Panel", "call": "AudioSource.Play" } ],
//           "next": [ { "to": "Hidden", "when": "!Up", "blend": 0.2 } ] } ] }
//
// The first state is the one that an animator begins with. What a state has no track for goes back to how it was before
// the animator began.
#pragma once

#include "engine/animation/ease.h"
#include "engine/core/assets.h"
#include "engine/core/field_types.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine
{

class Animator;

// [seconds, value, "Ease"]: the value at that time, and how it gets there; Linear without the third.
struct AnimationKey
{
    float time = 0;
    std::shared_ptr<const Json> value; // as it was written: only the field that it moves can read it
    Ease ease = Ease::Linear;
};

// A call of an operation when a state has played for so long.
struct AnimationNotice
{
    float at = 0;       // seconds
    std::string target; // below the animator's object; empty: itself
    std::string call;   // "Class.Operation"
    Value with;
};

// "Enter and Speed > 0.1 and !Out": parameters, each by itself or compared with a number.
struct AnimationCondition
{
    struct Test
    {
        std::string parameter;
        char relation; // one of > < = and, for "is not", !
        float number;
    };
    std::vector<Test> tests;
};

struct AnimatorTransition
{
    std::string to;
    AnimationCondition when;
    std::optional<float> after; // seconds in the state; none: any time, or the end of the state where `when` is empty
    float blend = 0;            // seconds to glide over
};

// Code that goes with a state. One object serves all animators.
class StateBehaviour : public Tracked
{
public:
    virtual void OnEnter(Animator&) {}
    virtual void OnUpdate(Animator&) {}
    virtual void OnExit(Animator&) {}
};

struct AnimatorState
{
    std::string name;
    std::map<std::string, std::vector<AnimationKey>> tracks; // by field: "Arm/rotation", "Panel/Group.opacity"
    float length = 0;                                        // seconds; 0: up to the last key or notice
    bool loop = false;
    float speed = 1;
    std::string speedParameter; // multiplies the speed
    std::vector<AnimationNotice> notices;
    std::vector<Embedded<StateBehaviour>> behaviours;
    std::vector<AnimatorTransition> next;
};

class AnimatorController : public DataAsset
{
    SCENE_CLASS(AnimatorController)

public:
    std::vector<AnimatorState> states;
    std::vector<AnimatorTransition> always;  // from every other state
    std::map<std::string, float> parameters; // as they begin, where that is not 0

    // -1 where there is none of that name.
    int Find(std::string_view state) const;

private:
    void OnLoaded() override;
};

template <>
struct FieldTraits<AnimationKey> : detail::PlainCopy<AnimationKey>
{
    static void Read(FieldReader& reader, AnimationKey& key);
};
template <>
struct FieldTraits<AnimationCondition> : detail::PlainCopy<AnimationCondition>
{
    static void Read(FieldReader& reader, AnimationCondition& condition);
};

}
