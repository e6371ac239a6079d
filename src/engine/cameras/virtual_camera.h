// A virtual camera: a view that the picture can be taken from. The CameraBrain on the real camera shows the enabled one
// with the highest priority, the latest enabled among equals, and glides there from the one before.
//
//     { "type": "VirtualCamera", "follow": "/Car", "lookAt": "/Car", "offset": [0, 2.5, -6], "damping": [0, 0.2, 0.4] }
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/core/math.h"

#include <optional>

namespace engine
{

// What a camera sees from where.
struct CameraView
{
    Vector3 position{0};
    Quaternion rotation{1, 0, 0, 0};
    float fieldOfView = 60;
    float nearDistance = 0.3f, farDistance = 1000;
    std::optional<Vector3> target; // the point that it looks at

    // The view part of the way from one to another. Around a target it takes the way at the side of it.
    static CameraView Between(const CameraView& from, const CameraView& to, float share);
};

class VirtualCamera : public Component
{
    COMPONENT(VirtualCamera)

public:
    // Which way the offset from the followed object points.
    enum class Frame {
        World,
        Heading, // turns with the object, but stays level
        Object,
    };

    int priority = 10;
    Ref<Object> follow; // none: it stays where it is
    Ref<Object> lookAt; // none: it keeps its direction. Standing on it, the camera looks the way that it faces
    Vector3 offset{0};  // from the followed object, metres
    Frame frame = Frame::Heading;
    float heading = 0;        // degrees that the offset is turned about the vertical
    Vector3 damping{0};       // seconds to catch up sideways, in height and lengthwise
    float turnDamping = 0;    // seconds to catch up with a turn
    Vector3 lookOffset{0};    // from the looked-at object, in its axes
    bool comesNearer = false; // in front of a wall or a van that would hide the followed object; posts may hide it

    float fieldOfView = 60; // degrees, upright
    float nearDistance = 0.3f, farDistance = 1000;
    std::optional<float> blendTime; // seconds to glide into this view; none: as the brain says

    // The step of a frame; for the brain.
    void Follow(float delta);
    CameraView View() const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    // From the followed object, within its frame.
    virtual Vector3 Arm() const;

private:
    Quaternion FrameOf(const Object& object) const;
    float FreeShare(Vector3 arm) const;

    bool settled = false; // point and turn are good
    float nearness = 1;   // the share of the arm's length that is used
    Vector3 point{0};     // where it takes the followed object to be
    Quaternion turn{1, 0, 0, 0};
};

}
