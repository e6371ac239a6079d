// The seats of a car, the doors beside them, and the people who sit there. People find their way in and out by it; the driver's
// hands follow the steering wheel. Stands on the car's object.
#pragma once

#include "engine/animation/animator.h"
#include "engine/animation/animator_controller.h"
#include "engine/audio/audio.h"

#include <array>

class CarSeats : public Component
{
    COMPONENT(CarSeats)

public:
    static CarSeats* OfPlayer(); // none where the player has no car, or one without them

    Ref<Object> eyes; // the driver's; the other seats lie beside and behind it
    Ref<Object> steeringWheel;
    // Of the seats at the front left, where the driver sits, at the front right, back left and back right. Each turns about
    // its front edge; one that a car lacks leads in all the same. A bus has only the two on the right: the leaves of one doorway.
    std::array<Ref<Object>, 4> doors;
    Ref<Object> driver;              // a template of People/
    Ref<Sound> doorOpens, doorShuts; // as one hears them

    struct Seat
    {
        bool isThere = false;
        Vector3 place;    // of the hips, in the car's space
        Vector3 doorstep; // where one stands while the door opens
        Ref<Object> door;
        float opening = 0;       // of the door, degrees
        bool isDoorOpen = false; // or about to be
        Ref<Animator> taker;     // the person who sits there, or is on the way
        float way = 0;           // gone from the doorstep, 0..1
        Ref<Object> figure;      // seen there in place of the taker

        bool IsFree() const { return isThere && !taker && !figure; }
        float Side() const { return place.x < 0 ? -1.0f : 1.0f; }
    };

    // A car that drives has a driver. In a level the driver sits there from the start, or waits beside the car.
    void SeatDriver();
    bool HasDoorBehindDriver() const { return seats[2].isThere; } // else passengers use the right side only
    // The one that this person has, or else gets: the nearest free one on that side. None in a full car, or one without seats.
    Seat* SeatOf(Animator& person, bool maybeOnOtherSide = false);
    // Where to walk next on the way to its door: past the front of the car, if that is on the other side.
    Vector3 StepTo(const Seat& seat, Vector3 from) const;
    void Sit(Animator& person);         // there, once the way is over
    void Leave(const Animator& person); // frees the seat
    void ShowFigure(Seat& seat, const Object& like);
    // Puts a person as far along the way as the seat says.
    void Place(Object& person, const Seat& seat, bool isLeaving) const;

private:
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;

    void LeadThroughDoorway();
    bool IsToOpen(const Seat& seat) const;
    void LeadHand(Object& figure, bool isRight) const;

    std::array<Seat, 4> seats; // as the doors; the first one is at the wheel
    bool isBus = false;
    float leans = 0; // metres that the driver sits further ahead than his seat
};

// ---- What the states of a passenger's animation do: see People/Passenger

// Goes to the door of the seat, and sets "AtDoor" there.
class WalkingToSeat : public StateBehaviour
{
    SCENE_CLASS(WalkingToSeat)

public:
    float speed = 1.3f; // metres per second

private:
    void OnEnter(Animator& person) override;
    void OnUpdate(Animator& person) override;
};

// Both go as long as their animation.
class TakingSeat : public StateBehaviour
{
    SCENE_CLASS(TakingSeat)

public:
    float seconds = 1.3f;

private:
    void OnEnter(Animator& person) override;
    void OnUpdate(Animator& person) override;
    void OnExit(Animator& person) override;
};

class LeavingSeat : public StateBehaviour
{
    SCENE_CLASS(LeavingSeat)

public:
    float seconds = 1.3f;

private:
    void OnEnter(Animator& person) override;
    void OnUpdate(Animator& person) override;
    void OnExit(Animator& person) override;
};

class WalkingAway : public StateBehaviour
{
    SCENE_CLASS(WalkingAway)

public:
    float speed = 1.3f; // metres per second

private:
    void OnUpdate(Animator& person) override;
};

class FacingCar : public StateBehaviour
{
    SCENE_CLASS(FacingCar)
    void OnUpdate(Animator& person) override;
};
