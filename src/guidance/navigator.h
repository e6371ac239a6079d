// What a route display is made of: the model knows the car, the goal and the way between them; the view draws it.
#pragma once

#include "engine/core/event.h"
#include "engine/core/math.h"
#include "engine/core/object.h"

class DynamicArrowModel;

namespace Navigator
{

class INavigatorModel
{
public:
    virtual ~INavigatorModel() = default;

    float distanceMargin = 0;            // metres within which a point counts as reached
    float minimumNodeDetectDistance = 5; // metres from the car to where its route may begin
    std::vector<Vector3> navigationPath; // to the end, a point every two metres
    Event<> OnStartPositionChanged, OnEndPositionChanged, OnEndPositionReached;

    Vector3 StartPosition() const { return startPosition; } // of the car
    virtual void SetStartPosition(Vector3 position);
    Vector3 EndPosition() const { return endPosition; }
    void SetEndPosition(Vector3 position);

    bool isReachedToPoint(Vector3 point) const { return glm::distance(startPosition, point) <= distanceMargin; }
    bool isStartEndCloseEnough() const { return isReachedToPoint(endPosition); }

protected:
    Vector3 startPosition, endPosition;
};

// Takes every change of the car's position.
class NavigatorModel : public INavigatorModel
{
};

class INavigatorView
{
public:
    virtual ~INavigatorView() = default;
    virtual void SetNavigatorModel(DynamicArrowModel* model) = 0;
    virtual void SetRenderPath(std::vector<Vector3> path) = 0; // what is left of the way
    virtual void SetStartPoint(Object* car) = 0;
    virtual void SetEndPoint(Object* goal) = 0;
    virtual void ShowPath(bool toShow) = 0;
    virtual void UpdatePositions() = 0; // tells the model where the car and the goal are
};

}
