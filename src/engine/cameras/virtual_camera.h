// A virtual camera: a view that the picture can be taken from. The CameraBrain on the real camera shows the enabled one
// with the highest priority, the latest enabled among equals, and glides there from the one before.
//
//     { "type": "VirtualCamera", "follow": "/Car", "lookAt": "/Car", "offset": [0, 2.5, -6], "damping": [0, 0.2, 0.4] }
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/core/math.h"
#include "engine/physics/physics.h"

#include <optional>

namespace engine
{

// What a camera sees from where.
struct CameraPose
{
    Vector3 position{0};
    Quaternion rotation{1, 0, 0, 0};
    float fieldOfView = 60;
    float nearDistance = 0.3f, farDistance = 1000;
    std::optional<Vector3> target; // the point that it looks at

    // The view part of the way from one to another. Around a target it takes the way at the side of it.
    static CameraPose Between(const CameraPose& from, const CameraPose& to, float share);
};

class VirtualCamera : public Component
{
    COMPONENT(VirtualCamera)

public:
    // Which way the offset from the followed object points.
    enum class Frame {
        World,
        Heading, // turns with the object, but stays level
        Slope,   // turns with it, and tilts with the road that it stands on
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
    float foresight = 0;      // seconds that it looks ahead into a bend, but not below a ceiling
    Vector3 lookOffset{0};    // from the looked-at object, in its axes or, where that is the followed one, in the frame
    bool comesNearer = false; // in front of a wall that would hide the followed object; posts and vehicles may hide it
    // Metres that it then keeps from walls beside it, and half as many from one behind it: balconies and awnings stand out
    // of them, and would cover a car that drives close by.
    float overhang = 0;
    float rise = 0; // metres that it is higher where a wall leaves it no room but above the object

    float fieldOfView = 60; // degrees, upright; more in a window that is narrow
    float nearDistance = 0.3f, farDistance = 1000;
    // Fixed on or in what it follows: the picture jumps into this view and out of it. It would glide through the walls.
    bool isMounted = false;
    std::optional<float> blendTime; // seconds to glide into this view; none: as the brain says

    // The step of a frame; for the brain.
    void Follow(float delta);
    CameraPose View() const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    // From the followed object, within its frame.
    virtual Vector3 Arm() const;

private:
    Quaternion FrameOf(const Object& object) const;
    void TurnWithObject(float delta);
    std::optional<physics::Hit> WallAhead(Ray ray, float length) const;
    float BeforeLowHouse(Vector3 way) const;
    Vector3 FreeReach(Vector3 arm) const;
    float MostHeight(Vector3 arm) const;
    Vector3 ReachBelowCeilings(Vector3 arm) const;
    Vector3 TrailBelowCeilings(Vector3 arm, Vector3 step, float turned, float delta);
    float WayAside(Vector3 place, Vector3 right) const;
    float WayUp(Vector3 place) const;
    bool IsInside(Vector3 place) const;
    void ComeNearer(Vector3 arm, float delta);

    bool settled = false; // what follows is good
    Vector3 seen{0};      // where the followed object was
    Vector3 gap{0};       // from there to where the camera takes it to be
    Vector3 point{0};     // which is here
    Vector3 reach{1};     // the share of the arm that is used, along each axis
    Vector3 dodge{0};     // from its end, metres
    Quaternion turn{1, 0, 0, 0};
    float seenHeading = 0, bend = 0; // degrees; degrees in a second
    float ahead = 0, slope = 0;      // degrees
    float trail = 0, trailing = 0;   // degrees that it has come from; how much of them counts
    Quaternion view{1, 0, 0, 0};     // the frame, with all of these
};

}
