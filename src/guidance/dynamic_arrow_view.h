// Draws the way ahead as a line, and tells the model each frame where the car is while it does. On the road it is a chain of
// arrows that begins before the car; on the minimap, which draws it itself, it leads all the way to the goal.
#pragma once

#include "engine/render/line_renderer.h"
#include "guidance/dynamic_arrow_model.h"

class DynamicArrowView : public Component, public Navigator::INavigatorView
{
    COMPONENT(DynamicArrowView)

public:
    Ref<LineRenderer> arrowRenderer; // has no points while nothing is shown

    void SetNavigatorModel(DynamicArrowModel* model) override { arrowModel = model; }
    void SetRenderPath(std::vector<Vector3> path) override;
    void SetStartPoint(Object* car) override;
    void SetEndPoint(Object* goal) override;
    void ShowPath(bool toShow) override;
    Object* Goal() const { return endPoint.Get(); }
    void UpdatePositions() override;

private:
    void OnFrame() override;
    void ConfigureRenderPath();
    void Draw();
    void EndBeforePeople();

    bool isRendering = false;
    std::vector<Vector3> renderPath; // all that is left of the way
    std::vector<Vector3> pathToDraw;
    float toEnd = 0; // metres, from the first of them to the end of the way
    // Metres of the line, which ends before people.
    float shown = std::numeric_limits<float>::infinity();
    Ref<Object> startPoint, endPoint;
    Ref<DynamicArrowModel> arrowModel;
};
